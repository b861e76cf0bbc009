// Turns a TopoJSON file of the land into a list of rings, each [longitude, latitude, longitude, latitude, …].
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

const [source, target] = process.argv.slice(2);
const { arcs, transform, objects } = JSON.parse(readFileSync(source, "utf8"));

function pointsOf(index) {
    let x = 0, y = 0;
    const points = arcs[index < 0 ? ~index : index].map(([dx, dy]) => [
        (x += dx) * transform.scale[0] + transform.translate[0],
        (y += dy) * transform.scale[1] + transform.translate[1],
    ]);
    return index < 0 ? points.reverse() : points;
}

// A coast that crosses the date line goes on beyond it, instead of jumping across the whole map.
function unbroken(points) {
    let former = points[0][0];
    return points.map(([longitude, latitude]) => {
        former = longitude + 360 * Math.round((former - longitude) / 360);
        return [former, latitude];
    });
}

const rings = objects.land.geometries
    .flatMap((land) => (land.type === "Polygon" ? land.arcs : land.arcs.flat()))
    .map((ring) => unbroken(ring.flatMap(pointsOf)))
    .filter((ring) => ring.some(([, latitude]) => latitude > -60)) // Antarctica would fill a third of the map
    .map((ring) => ring.flat().map((degrees) => Math.round(degrees * 100) / 100));

mkdirSync(dirname(target), { recursive: true });
writeFileSync(target, JSON.stringify(rings));
