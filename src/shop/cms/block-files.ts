import type { Component } from 'vue'

export const files = import.meta.glob<{ default: Component }>('./exampleTemplate*.vue', { eager: true })
