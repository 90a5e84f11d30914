import type { LinkKind } from '../../src/router/parse'

/** A link as the server writes it into its records. Only the order of the values counts; none may hold "-", "," or ":". */
export const link = (kind: LinkKind, values: Record<string, string>) =>
  `${kind}({${Object.entries(values)
    .map(([key, value]) => `'${key}':'${value}'`)
    .join()}})`
