#pragma once

#include "core/LateLibrary.h"

#include <gst/gst.h>

/// GStreamer's functions, without their prefix.
struct GStreamer : LateLibrary {
    /// The first call opens the library, which MediaSystem does beside the main thread.
    static const GStreamer& shared()
    {
        static const auto* const gstreamer = new GStreamer;
        return *gstreamer;
    }

#define IMPORT(name) const decltype(&::gst_##name) name = resolve<decltype(&::gst_##name)>("gst_" #name)
    IMPORT(init_check);
    IMPORT(plugin_load_by_name);
    IMPORT(object_unref);
    IMPORT(mini_object_unref);
    IMPORT(parse_launch);
    IMPORT(util_set_object_arg);
    IMPORT(element_get_bus);
    IMPORT(bus_set_sync_handler);
    IMPORT(element_set_state);
    IMPORT(element_call_async);
    IMPORT(element_seek_simple);
    IMPORT(element_query_position);
    IMPORT(element_query_duration);
    IMPORT(message_parse_error);
    IMPORT(resource_error_quark);
#undef IMPORT
    const decltype(&::g_error_free) error_free = resolve<decltype(&::g_error_free)>("g_error_free");

private:
    GStreamer() : LateLibrary("gstreamer-1.0", 0) {}
};
