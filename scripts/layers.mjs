// A folder imports only from those above it in this list, and features never from each other. A component's tag is an
// import too: it is found by its file's name.
import { readFileSync, readdirSync } from 'node:fs'
import { basename } from 'node:path'

const layers = ['kit', 'utils', 'api', 'store', 'router', 'hooks', 'components', 'shop', 'pages']
const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((file) => /\.(ts|vue)$/.test(file))
const shopParts = new Set(
  files.filter((file) => /^shop\/.*\.vue$/.test(file)).map((file) => basename(file, '.vue').toLowerCase()),
)

const faults = files.flatMap((file) => {
  const [layer, feature] = file.split('/')
  const level = layers.indexOf(layer)
  if (level < 0) return [] // main.ts, App.vue and their kind tie all together
  const text = readFileSync(`src/${file}`, 'utf8')
  const imports = [...text.matchAll(/(?:from|import\()\s*'@\/([\w-]+)\/?([\w-]*)/g)]
    .filter(([, to, part]) => layers.indexOf(to) > level || (layer === 'pages' && to === 'pages' && part !== feature))
    .map(([, to, part]) => `src/${file} must not import from ${to}/${part}`)
  const [, template = ''] = text.split('\n<template')
  const tags = level < layers.indexOf('shop') ? [...template.matchAll(/<([\w-]+)/g)] : []
  const foreign = tags.filter(([, tag]) => shopParts.has(tag.replaceAll('-', '').toLowerCase()))
  return [...imports, ...foreign.map(([, tag]) => `src/${file} must not use the shop's <${tag}>`)]
})
console.log(faults.join('\n'))
process.exit(faults.length ? 1 : 0)
