/**
 * The rows that the browser has laid out. Only to ask the others where they are would have it lay out them all. A browser
 * that cannot tell leaves none out.
 */
export const laidOutRows = <Row extends Element>(rows: Iterable<Row>): Row[] =>
  [...rows].filter((row) => row.checkVisibility?.({ contentVisibilityAuto: true }) ?? true);
