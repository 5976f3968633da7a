/** Nobody else can come. A limit of 0 is none. */
export const isFull = ({ userNum = 0, limitNum = 0 }: { userNum?: number; limitNum?: number }) =>
  limitNum > 0 && userNum >= limitNum
