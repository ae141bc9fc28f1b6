/** The field that says where a text names people. It no longer fits once the text has changed. */
export const annotationOf = (field: string): string =>
  `annotated${field.charAt(0).toUpperCase()}${field.slice(1)}`;
