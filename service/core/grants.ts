import { ObjectStoreHttpError } from './httpError.ts';

/**
 * A grant is a condition under which an object may be read or written: "moment 7 12" means that user 7 still has the
 * moment 12. The first word is its kind. An empty grant is no condition.
 */
export class Grants {
  readonly #checks = new Map<string, (subject: string) => boolean>();

  /** Sets the function that checks all grants of a kind. It gets the words after the kind. */
  set(kind: string, isTrue: (subject: string) => boolean) {
    this.#checks.set(kind, isTrue);
  }

  /** Throws if the condition is no longer true. */
  expect(grant: string) {
    if (grant === '') return;
    const [kind, ...subject] = grant.split(' ');
    if (!this.#checks.get(kind!)?.(subject.join(' ')))
      throw new ObjectStoreHttpError(403, 'AccessDenied');
  }
}
