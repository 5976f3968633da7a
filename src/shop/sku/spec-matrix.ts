import type { SpecCombination } from '@/api/product'

/** How two values meet. 0: never; 1: both are of one group; else the marks of the SKUs that hold both. */
type Cell = number | number[]

/** Which of several codes occur together: a square, row by row. */
export class AdjoinMatrix {
  readonly quantity: number
  adjoinArray: Cell[] = []

  constructor(readonly vertex: string[]) {
    this.quantity = vertex.length
    this.init()
  }

  init() {
    this.adjoinArray = Array.from({ length: this.quantity ** 2 }, () => 0)
  }

  setAdjoinVertexs(code: string, others: string[], weight: number) {
    const row = this.vertex.indexOf(code)
    for (const other of others) {
      const column = this.vertex.indexOf(other)
      if (row < 0 || column < 0) continue
      const at = row * this.quantity + column
      const cell = this.adjoinArray[at]
      if (Array.isArray(cell)) cell.push(weight)
      else this.adjoinArray[at] = cell > 1 ? [cell, weight] : weight
    }
  }

  getVertexCol(code: string): Cell[] {
    const column = this.vertex.indexOf(code)
    return this.vertex.map((_, row) => this.adjoinArray[row * this.quantity + column] ?? 0)
  }

  /** Those of the codes that occur at all. */
  getCollection(codes: string[]): string[] {
    return codes.filter((code) => this.getVertexCol(code).some((cell) => cell !== 0))
  }

  /** The codes that fit all the chosen ones at once. */
  getUnions(chosen: string[]): string[] {
    const columns = chosen.map((code) => this.getVertexCol(code))
    return this.vertex.filter((_, row) =>
      this.isItemEqual(columns.map((column) => column[row]).filter((cell) => cell !== 1)),
    )
  }

  /** Whether one mark stands in every cell. */
  isItemEqual(cells: Cell[]): boolean {
    if (cells.includes(0)) return false
    const mark = cells.find((cell) => !Array.isArray(cell)) as number | undefined
    if (mark) return cells.every((cell) => (Array.isArray(cell) ? cell.includes(mark) : cell === mark))
    return !cells.length || this.isArrayUnions(cells as number[][])
  }

  isArrayUnions([first = [], ...others]: number[][]): boolean {
    return first.some((mark) => others.every((list) => list.includes(mark)))
  }
}

/** Which values still lead to a SKU, whatever has been chosen in the other groups. */
export class SkuSpecMatrix extends AdjoinMatrix {
  constructor(
    readonly specList: { title: string; list: string[] }[],
    readonly specCombinationList: Pick<SpecCombination, 'specs'>[],
  ) {
    super(specList.flatMap(({ list }) => list))
    this.initSpec()
    this.initSameLevel()
  }

  initSpec() {
    for (const [at, { specs }] of this.specCombinationList.entries()) this.fillInSpec(specs, at + 2)
  }

  initSameLevel() {
    const sold = new Set(this.getCollection(this.vertex))
    for (const { list } of this.specList)
      this.fillInSpec(
        list.filter((code) => sold.has(code)),
        1,
      )
  }

  fillInSpec(codes: string[], weight: number) {
    for (const code of codes) this.setAdjoinVertexs(code, codes, weight)
  }

  /** @param chosen The chosen value of each group, empty for none. */
  getSpecscOptions(chosen: (string | undefined)[]): string[] {
    const codes = chosen.filter((code) => !!code) as string[]
    return codes.length ? this.getUnions(codes) : this.getCollection(this.vertex)
  }
}
