/** Signs that mean something to Windows, and a last dot or blank. */
const refusedSigns = /[<>:"|?*\p{Cc}]|[. ]+$/gu;
/** Names of devices there, whatever ending follows. */
const device = /^(con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i;

/** The path without what some disk refuses: "why.md" for "why?.md", and "con_.md" for "con.md". */
export const nameForAnyDisk = (path: string): string =>
  path
    .split('/')
    .map((name) => name.replaceAll(refusedSigns, '').replace(device, '$1_') || '_')
    .join('/');
