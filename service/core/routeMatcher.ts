import { HttpError } from './httpError.ts';

/** Finds the entry for a path. A literal segment takes precedence over a {name}. */
export class RouteMatcher<Entry> {
  readonly #routes: { address: RegExp; names: string[]; entry: Entry }[];

  constructor(entries: (readonly [address: string, entry: Entry])[]) {
    this.#routes = entries
      .map(([address, entry]) => ({
        address: new RegExp(`^${address.replaceAll(/\{\w+\}/g, '([^/:]+)')}$`),
        names: [...address.matchAll(/\{(\w+)\}/g)].map(([, name]) => name!),
        entry,
      }))
      .sort((one, other) => one.names.length - other.names.length);
  }

  find(address: string) {
    for (const { address: pattern, names, entry } of this.#routes) {
      const values = pattern.exec(address)?.slice(1);
      if (!values) continue;
      const params = Object.fromEntries(names.map((name, index) => [name, decode(values[index]!)]));
      return { entry, params };
    }
    return undefined;
  }
}

/** Decodes a part of a URL. Throws if it is not encoded properly. */
export function decode(text: string) {
  try {
    return decodeURIComponent(text);
  } catch {
    throw new HttpError(400, 'INVALID_ADDRESS', 'The URL is not encoded properly');
  }
}
