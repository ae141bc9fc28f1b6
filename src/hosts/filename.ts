/** Titles become file names: what a path could be made of must not reach a native shell. */
export const safeFilename = (name: string): string =>
  // oxlint-disable-next-line no-control-regex -- these are the ones to replace
  name.replace(/[/\\\u0000-\u001f\u007f]/g, '_');
