// Checks `normalizeResponse`, which turns texts such as "12" in the server's responses into numbers.
// `normalizeResponse` recognises the fields for numbers by their names alone, so it may be wrong. The types in
// `src/api/` and `block-settings.ts` say what each field really holds:
// - A field for text must stay text. Otherwise the name of a bank would become NaN.
// - A field for a number must become one, even if the service sends it as text. Otherwise "0" would count as true and
//   tick a line of the cart.
import { readdirSync } from 'node:fs'
import ts from 'typescript'
import { normalizeResponse } from '../src/utils/request/normalize-response.ts'

const listsFile = 'src/utils/request/normalize-response.ts'
const files = [
  ...readdirSync('src/api').flatMap((file) => (/(?<!\.test)\.ts$/.test(file) ? `src/api/${file}` : [])),
  'src/shop/cms/block-settings.ts',
]
const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
const { options } = ts.parseJsonConfigFileContent(config, ts.sys, '.')
const program = ts.createProgram(files, { ...options, incremental: false, tsBuildInfoFile: undefined })
const checker = program.getTypeChecker()

const memberTypesOf = (type: ts.Type): ts.Type[] =>
  type.isUnionOrIntersection() ? type.types.filter((part) => !isUnknownCode(part)).flatMap(memberTypesOf) : [type]
/** Whether a type is the `{}` that stands for codes which the app doesn't know yet. */
const isUnknownCode = (type: ts.Type) => checker.typeToString(type) === '{}'

/** Returns sample texts for a field: words, digits or a date, as its type allows. */
function sampleTextsFor(name: string, type: ts.Type, isAmount: boolean): string[] {
  const kinds = memberTypesOf(type)
  const literals = kinds.flatMap((kind) => (kind.isStringLiteral() && kind.value) || [])
  if (!kinds.some(({ flags }) => flags & ts.TypeFlags.String)) return literals
  // If a field with "time" in its name holds a text, the text is a date.
  if (/time/i.test(name)) return ['2026-06-10 10:30:00']
  if (kinds.some(({ flags }) => flags & ts.TypeFlags.NumberLike)) return isAmount ? [] : ['some']
  return ['some', '12']
}

const { Undefined, Null, NumberLike, BooleanLike } = ts.TypeFlags
function isNumber(type: ts.Type) {
  const kinds = memberTypesOf(type).filter(({ flags }) => !(flags & (Undefined | Null)))
  return kinds.some(({ flags }) => flags & NumberLike) && kinds.every(({ flags }) => flags & (NumberLike | BooleanLike))
}

const faults = new Set<string>()
const checkedTypes = new Set<ts.Type>()

function checkType(type: ts.Type) {
  for (const kind of memberTypesOf(type)) {
    if (checkedTypes.has(kind) || !(kind.flags & ts.TypeFlags.Object) || kind.getCallSignatures().length) continue
    checkedTypes.add(kind)
    const items = checker.getIndexInfosOfType(kind)
    for (const { type } of items) checkType(type)
    if (!checker.isArrayLikeType(kind)) for (const field of kind.getProperties()) checkField(field)
  }
}

function checkField(field: ts.Symbol) {
  const { name, declarations: [declaration] = [] } = field
  const type = checker.getTypeOfSymbol(field)
  if (!declaration) return checkType(type) // `Record` types with fixed keys have fields without a declaration
  const isAmount = ts.isPropertySignature(declaration) && declaration.type?.getText() === 'Amount'
  const file = declaration.getSourceFile()
  const { line } = file.getLineAndCharacterOfPosition(declaration.getStart())
  const addFault = (fault: string) => faults.add(`${file.fileName}:${line + 1} ${name}: ${fault}`)
  const normalized = (text: string) => {
    const response = { [name]: text }
    normalizeResponse(response)
    return response[name]
  }
  for (const text of sampleTextsFor(name, type, isAmount))
    if (normalized(text) !== text)
      addFault(`"${text}" becomes ${normalized(text)}; its name belongs to the \`texts\` of ${listsFile}`)
  // `data` is left out: a response can consist of a single number, which the name `data` doesn't show.
  if (isNumber(type) && name !== 'data' && /src\/(?:api|shop)\//.test(file.fileName) && normalized('12') === '12')
    addFault(`"12" stays a text; add its name's end to the \`endings\` of ${listsFile}, or type it \`number | string\``)
  checkType(type)
}

for (const file of files)
  for (const exported of checker.getExportsOfModule(checker.getSymbolAtLocation(program.getSourceFile(file)!)!)) {
    const isCall = exported.valueDeclaration && file.startsWith('src/api/')
    if (isCall)
      for (const call of checker.getTypeOfSymbol(exported).getCallSignatures())
        checkType(checker.getAwaitedType(call.getReturnType()) ?? call.getReturnType())
    else if (!file.startsWith('src/api/')) checkType(checker.getDeclaredTypeOfSymbol(exported))
  }

console.log([...faults].join('\n'))
process.exit(faults.size ? 1 : 0)
