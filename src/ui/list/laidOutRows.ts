/**
 * Returns the rows that the browser has laid out. The browser skips rows far from the view, and reading their positions
 * would force it to lay them out. Returns all rows if the browser has no `checkVisibility`.
 */
export const laidOutRows = <Row extends Element>(rows: Iterable<Row>): Row[] =>
  [...rows].filter((row) => row.checkVisibility?.({ contentVisibilityAuto: true }) ?? true);
