/** Returns the name of the field that contains the speaker mentions of a text field: `annotatedTitle` for `title`. */
export const annotationOf = (field: string): string =>
  `annotated${field.charAt(0).toUpperCase()}${field.slice(1)}`;
