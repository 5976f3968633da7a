/*
 * Gathers the matching block components by path, imported eagerly at startup.
 */
import type { Component } from 'vue'

export const blockFiles = import.meta.glob<{ default: Component }>('./exampleTemplate*.vue', { eager: true })
