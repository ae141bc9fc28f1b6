/** The field with the mentions of people in a text. They no longer fit once the text has changed. */
export const annotationOf = (field: string): string =>
  `annotated${field[0]!.toUpperCase()}${field.slice(1)}`;
