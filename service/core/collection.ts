import type {
  DescMessage,
  JsonObject,
  JsonValue,
  MessageInitShape,
  MessageShape,
} from '@bufbuild/protobuf';
import { create, fromJson, toJson } from '#schema/runtime.ts';
import { HttpError } from './httpError.ts';
import type { State } from './state.ts';

type Id = string | number | bigint;

/** Returns the path and value of the only field that is set in a nested object. */
function placeIn(json: JsonValue, path: string): [path: string, value: string] | undefined {
  if (typeof json === 'string') return [path, json];
  const [member] = Object.entries(json as JsonObject);
  return member && placeIn(member[1], `${path}.${member[0]}`);
}

/** Stores messages of one type. Each message belongs to a user. */
export class Collection<Type extends DescMessage> {
  readonly #items;

  constructor(
    state: State,
    private readonly name: string,
    private readonly type: Type,
  ) {
    this.#items = state.table<{ uid: number; item: MessageShape<Type> }>(name, {
      toJson: ({ uid, item }) => ({ uid, item: toJson(type, item) }),
      fromJson(json) {
        const { uid, item } = json as { uid: number; item: unknown };
        return { uid, item: fromJson(type, item, { lenient: true }) };
      },
    });
  }

  /** Returns the user's items, the oldest first. */
  of(uid: number) {
    return this.#items.of(uid).map(({ item }) => item);
  }

  /** Returns the items of all users in which the given member has the given value. Uses an index. */
  with(member: MessageInitShape<Type>) {
    const indexEntry = placeIn(toJson(this.type, create(this.type, member)), 'item');
    return indexEntry ? this.#items.with(...indexEntry).map(([, found]) => found) : [];
  }

  /** Returns the user's items that contain the given id in any member. */
  naming(uid: number, id: string) {
    return this.of(uid).filter((item) =>
      JSON.stringify(toJson(this.type, item)).includes(`"${id}"`),
    );
  }

  /** Returns the ids of the user's items, the oldest first. */
  ids(uid: number) {
    return this.#items.ids(uid);
  }

  /**
   * Returns the ids of the user's items, sorted by the time at `path`, the latest first. `from` and `until` limit them
   * to a range of seconds.
   */
  latest(uid: number, path: string, from?: number, until?: number) {
    return this.#items.latest(uid, `item.${path}`, from, until);
  }

  /** Returns the items of all users, each with its id and owner. */
  all() {
    return this.#items.entries().map(([id, owned]) => ({ id, ...owned }));
  }

  find(uid: number, id: Id) {
    const found = this.#items.get(id);
    return found?.uid === uid ? found.item : undefined;
  }

  /** Returns the id of the user to whom an item belongs. */
  ownerOf(id: Id) {
    return this.#items.get(id)?.uid;
  }

  /** Returns an item of the user. Throws the same error if it doesn't exist and if it belongs to another user. */
  get(uid: number, id: Id) {
    const found = this.find(uid, id);
    if (found) return found;
    throw this.#notFound();
  }

  /** Throws if an item with this id belongs to another user. This can happen because clients choose some of the ids. */
  expectFree(uid: number, id: Id) {
    if ((this.#items.get(id)?.uid ?? uid) !== uid) throw this.#notFound();
  }

  put(uid: number, id: Id, item: MessageShape<Type>) {
    this.expectFree(uid, id);
    this.#items.put(id, { uid, item });
    return item;
  }

  delete(uid: number, id: Id) {
    if (this.find(uid, id)) this.#items.delete(id);
  }

  /** Returns the items whose ids begin with the given text. */
  under(beginning: string) {
    return this.#items.under(beginning).map(([, { item }]) => item);
  }

  /** Deletes the items whose ids begin with the given text, without reading them. */
  deleteUnder(beginning: string) {
    this.#items.deleteUnder(beginning);
  }

  #notFound() {
    const code = `${this.name.toUpperCase()}_NOT_FOUND`;
    return new HttpError(404, code, `There is no such ${this.name}`);
  }
}
