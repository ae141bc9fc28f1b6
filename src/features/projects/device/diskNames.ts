/** Characters that Windows doesn't allow in file names, and dots or spaces at the end of a name. */
const refusedSigns = /[<>:"|?*\p{Cc}]|[. ]+$/gu;
/** Names that Windows reserves for devices, with any extension. */
const device = /^(con|prn|aux|nul|com\d|lpt\d)(?=\.|$)/i;

/** Returns a path that every disk accepts, such as "why.md" for "why?.md", and "con_.md" for "con.md". */
export const nameForAnyDisk = (path: string): string =>
  path
    .split('/')
    .map((name) => name.replaceAll(refusedSigns, '').replace(device, '$1_') || '_')
    .join('/');
