/** Replaces characters that could form a path. Native shells use titles as file names. */
export const safeFilename = (name: string): string =>
  // oxlint-disable-next-line no-control-regex -- these are the ones to replace
  name.replace(/[/\\\u0000-\u001f\u007f]/g, '_');
