import type { SpecCombination } from '@/api/product'

/**
 * Relation between two options:
 * - 0: no variant has both.
 * - 1: both belong to the same group.
 * - Any other number stands for a variant that has both options. An array contains the numbers of several such
 *   variants.
 */
type Cell = number | number[]

/**
 * Table that shows which options occur together. It has a row and a column for each option, and is stored row by row.
 */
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
      const index = row * this.quantity + column
      const cell = this.adjoinArray[index]
      if (Array.isArray(cell)) cell.push(weight)
      else this.adjoinArray[index] = cell > 1 ? [cell, weight] : weight
    }
  }

  getVertexCol(code: string): Cell[] {
    const column = this.vertex.indexOf(code)
    return this.vertex.map((_, row) => this.adjoinArray[row * this.quantity + column] ?? 0)
  }

  /** Returns the codes of the options that at least one variant has. */
  getCollection(codes: string[]): string[] {
    return codes.filter((code) => this.getVertexCol(code).some((cell) => cell !== 0))
  }

  /** Returns the codes of the options that can be combined with all options that are chosen in other groups. */
  getUnions(chosen: string[]): string[] {
    const columns = chosen.map((code) => this.getVertexCol(code))
    return this.vertex.filter((_, row) =>
      this.isItemEqual(columns.map((column) => column[row]).filter((cell) => cell !== 1)),
    )
  }

  /** Whether at least one variant occurs in all of these cells. */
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

/**
 * Finds the options that still lead to a variant, after the shopper has chosen options in other groups. Example: a
 * shirt is sold in red S, red M and blue M. After a tap on "blue", "S" must be disabled, since no variant has both.
 */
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
    for (const [index, { specs }] of this.specCombinationList.entries()) this.fillInSpec(specs, index + 2)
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

  /**
   * Returns the codes of all options that the shopper can choose now.
   * @param chosen Code of the chosen option in each group, or an empty value if none is chosen.
   */
  getSpecscOptions(chosen: (string | undefined)[]): string[] {
    const codes = chosen.filter((code) => !!code) as string[]
    return codes.length ? this.getUnions(codes) : this.getCollection(this.vertex)
  }
}
