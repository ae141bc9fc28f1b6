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

/** Where the one member stands that is set, and what it holds. */
function placeIn(json: JsonValue, path: string): [path: string, value: string] | undefined {
  if (typeof json === 'string') return [path, json];
  const [member] = Object.entries(json as JsonObject);
  return member && placeIn(member[1], `${path}.${member[0]}`);
}

/** Messages of one kind, each of which belongs to a user. */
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

  /** What belongs to the user, the oldest first. */
  of(uid: number) {
    return this.#items.of(uid).map(({ item }) => item);
  }

  /** Those in which this text or choice is set so, whoever they belong to: found without a look at the others. */
  with(member: MessageInitShape<Type>) {
    const place = placeIn(toJson(this.type, create(this.type, member)), 'item');
    return place ? this.#items.with(...place).map(([, found]) => found) : [];
  }

  /** Those of the user's in which the id of something else stands. */
  naming(uid: number, id: string) {
    return this.of(uid).filter((item) =>
      JSON.stringify(toJson(this.type, item)).includes(`"${id}"`),
    );
  }

  /** The ids of what belongs to the user, the oldest first. */
  ids(uid: number) {
    return this.#items.ids(uid);
  }

  /** The same, the latest first, by the time that stands at the path: all, or those of some seconds. */
  latest(uid: number, path: string, from?: number, until?: number) {
    return this.#items.latest(uid, `item.${path}`, from, until);
  }

  /** Looks at what belongs to the user while others have their turns, so that `of` gives it at once. */
  prepare(uid: number) {
    return this.#items.prepare(uid);
  }

  /** What belongs to anybody, with its id and its owner. */
  all() {
    return this.#items.entries().map(([id, owned]) => ({ id, ...owned }));
  }

  find(uid: number, id: Id) {
    const found = this.#items.get(id);
    return found?.uid === uid ? found.item : undefined;
  }

  /** Whose it is. */
  ownerOf(id: Id) {
    return this.#items.get(id)?.uid;
  }

  /** Refuses what does not exist, and in the same words what belongs to somebody else. */
  get(uid: number, id: Id) {
    const found = this.find(uid, id);
    if (found) return found;
    throw this.#notFound();
  }

  /** Refuses an id that somebody else's item bears; some ids are made by clients. */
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

  /** Those whose ids begin so. */
  under(beginning: string) {
    return this.#items.under(beginning).map(([, { item }]) => item);
  }

  /** Deletes all of them, unseen. */
  deleteUnder(beginning: string) {
    this.#items.deleteUnder(beginning);
  }

  #notFound() {
    const code = `${this.name.toUpperCase()}_NOT_FOUND`;
    return new HttpError(404, code, `There is no such ${this.name}`);
  }
}
