const looseName = (path: string): string => path.normalize('NFC').toLowerCase();

/** The files of a disk that keeps names as they are written, and takes those for one that differ in capitals or accents. */
class LooseFiles<File> extends Map<string, File> {
  /** The name under which a path, or the folder that it begins with, is there already. */
  #nameOf(path: string): string {
    const wanted = looseName(path);
    for (const name of this.keys()) if (looseName(name) === wanted) return name;
    const end = path.lastIndexOf('/');
    if (end < 0) return path;
    const folder = path.slice(0, end);
    const beside = [...this.keys()].find((name) =>
      looseName(name).startsWith(`${looseName(folder)}/`),
    );
    const depth = folder.split('/').length;
    const there = beside?.split('/').slice(0, depth).join('/') ?? this.#nameOf(folder);
    return there + path.slice(end);
  }
  override get = (path: string) => super.get(this.#nameOf(path));
  override has = (path: string) => super.has(this.#nameOf(path));
  override delete = (path: string) => super.delete(this.#nameOf(path));
  override set(path: string, file: File): this {
    return super.set(this.#nameOf(path), file);
  }
}

/** The files of a folder by their paths, as macOS and Windows keep them or as Linux does. */
export function diskFiles<File>(
  isLoose: boolean,
  files: Iterable<readonly [string, File]>,
): Map<string, File> {
  const disk = isLoose ? new LooseFiles<File>() : new Map<string, File>();
  for (const [path, file] of files) disk.set(path, file);
  return disk;
}
