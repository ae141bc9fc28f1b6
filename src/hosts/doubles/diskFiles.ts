/**
 * How a disk compares file names. "exact": like Linux, every difference counts. "loose": like Windows, upper and lower
 * case are the same. "apart": like old Macs, which also store each accent as a separate character.
 */
export type DiskKind = 'exact' | 'loose' | 'apart';

const looseName = (path: string): string =>
  path.normalize('NFC').toLowerCase().toUpperCase().normalize('NFC');

const foldersAbove = (path: string) =>
  path.split('/').flatMap((_, depth, parts) => (depth > 0 ? parts.slice(0, depth).join('/') : []));

/** The files of a folder by path. Names are compared as on the given kind of disk. */
export class DiskFiles<File> extends Map<string, File> {
  declare kind: DiskKind;

  constructor(kind: DiskKind, files: Iterable<readonly [string, File]>) {
    super();
    this.kind = kind;
    for (const [path, file] of files) this.set(path, file);
  }

  /** Returns the stored spelling of a path, if the file or its folder already exists under a similar name. */
  #nameOf(path: string): string {
    if (this.kind === 'exact' || super.has(path)) return path;
    const looseWanted = looseName(path);
    for (const name of this.keys()) if (looseName(name) === looseWanted) return name;
    const written = this.kind === 'apart' ? path.normalize('NFD') : path;
    const end = written.lastIndexOf('/');
    if (end < 0) return written;
    const folder = written.slice(0, end);
    const beside = [...this.keys()].find((name) =>
      looseName(name).startsWith(`${looseName(folder)}/`),
    );
    const depth = folder.split('/').length;
    const there = beside?.split('/').slice(0, depth).join('/') ?? this.#nameOf(folder);
    return there + written.slice(end);
  }
  override get = (path: string) => super.get(this.#nameOf(path));
  override has = (path: string) => super.has(this.#nameOf(path));
  override delete = (path: string) => super.delete(this.#nameOf(path));
  override set(path: string, file: File): this {
    return super.set(this.#nameOf(path), file);
  }

  isFolder(path: string): boolean {
    const plain = this.kind === 'exact' ? (name: string) => name : looseName;
    return [...this.keys()].some((name) => plain(name).startsWith(`${plain(path)}/`));
  }
  /**
   * Whether a file can be created at a path. A path can't be both a file and a folder, and Windows refuses some names.
   */
  hasRoomFor = (path: string): boolean =>
    !(this.kind === 'loose' && /[:?]|(^|\/)con([./]|$)/i.test(path)) &&
    !this.isFolder(path) &&
    !foldersAbove(path).some((folder) => this.has(folder));
}
