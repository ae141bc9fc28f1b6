import { useMemo, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { parseConferenceFrontMatter } from '#features/conference/guests/frontMatter.ts';
import {
  applyConferenceGuestEdit,
  type ConferenceGuestEdit,
} from '#features/conference/guests/guestEdit.ts';
import { replaceConferenceBody } from '#features/conference/guests/replaceBody.ts';

interface KeyedText {
  text: string;
  /** A key for each guest in the text, in the same order. */
  keys: string[];
}

/** Assigns a key to each guest in a new text. A guest with the same name as before keeps the same key. */
function assignKeys(text: string, previous: KeyedText = { text: '', keys: [] }): KeyedText {
  const before = parseConferenceFrontMatter(previous.text).guests.map(({ name }, index) => ({
    name,
    key: previous.keys[index]!,
  }));
  const keys = parseConferenceFrontMatter(text).guests.map(({ name }) => {
    const index = before.findIndex((guest) => guest.name === name);
    return index < 0 ? randomUuid() : before.splice(index, 1)[0]!.key;
  });
  return { text, keys };
}

/** Returns the keys in the order of the guests after the edit. */
function keysAfter(keys: string[], edit: ConferenceGuestEdit): string[] {
  if (edit.type === 'add') return [...keys, randomUuid()];
  if (edit.type === 'remove') return keys.toSpliced(edit.index, 1);
  if (edit.type !== 'move') return keys;
  const { index, offset } = edit;
  return keys.toSpliced(index, 1).toSpliced(index + offset, 0, keys[index]!);
}

/** Returns the parts of a conference's description, and functions that change them. */
export function useDescriptionModel(value: string, onChange: (description: string) => void) {
  const read = useMemo(() => parseConferenceFrontMatter(value), [value]);
  const [keyed, setKeyed] = useState(() => assignKeys(value));
  // Another organizer or the AI may have changed the text, so assign the keys again.
  if (keyed.text !== value) setKeyed(assignKeys(value, keyed));

  function apply(next: KeyedText): void {
    if (next.text === value) return;
    setKeyed(next);
    onChange(next.text);
  }
  function changeGuest(edit: ConferenceGuestEdit): void {
    const text = applyConferenceGuestEdit(value, edit);
    apply({ text, keys: keysAfter(keyed.keys, edit) });
  }
  return {
    read,
    keys: keyed.keys,
    changeGuest,
    changeBody: (body: string) =>
      apply({ text: replaceConferenceBody(value, body), keys: keyed.keys }),
    changeSource: (text: string) => apply(assignKeys(text, keyed)),
    /**
     * Sets the photo of a guest after an upload. The guest is found by key, because the list may have changed during
     * the upload.
     */
    changeAvatar(key: string, address: string): void {
      const index = keyed.keys.indexOf(key);
      if (index >= 0) changeGuest({ type: 'field', index, field: 'avatar_url', value: address });
    },
  };
}
