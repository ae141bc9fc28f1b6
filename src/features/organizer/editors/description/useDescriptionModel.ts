import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import {
  type ConferenceFrontMatter,
  parseConferenceFrontMatter,
} from '#features/conference/guests/frontMatter.ts';
import {
  applyConferenceGuestEdit,
  type ConferenceGuestEdit,
} from '#features/conference/guests/guestEdit.ts';
import { replaceConferenceBody } from '#features/conference/guests/replaceBody.ts';

interface Description {
  text: string;
  /** The parsed `text`. */
  read: ConferenceFrontMatter;
  /** A key for each guest in the text, in the same order. */
  keys: string[];
}

const withKeys = (text: string, keys: string[]): Description => ({
  text,
  read: parseConferenceFrontMatter(text),
  keys,
});

/** Assigns a key to each guest in a new text. A guest with the same name as before keeps the same key. */
function withKeysByName(text: string, before = withKeys('', [])): Description {
  const unassigned = before.read.guests.map(({ name }, index) => ({
    name,
    key: before.keys[index]!,
  }));
  const read = parseConferenceFrontMatter(text);
  const keys = read.guests.map(({ name }) => {
    const index = unassigned.findIndex((guest) => guest.name === name);
    return index < 0 ? randomUuid() : unassigned.splice(index, 1)[0]!.key;
  });
  return { text, read, keys };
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
  const [description, setDescription] = useState(() => withKeysByName(value));
  // Don't read `value` here. When another organizer removes a guest, there is one rendering with the new value and the
  // old keys.
  const { read, keys } = description;
  // Another organizer or the AI may have changed the text, so read it again.
  if (description.text !== value) setDescription(withKeysByName(value, description));

  function apply(next: Description): void {
    if (next.text === value) return;
    setDescription(next);
    onChange(next.text);
  }
  function changeGuest(edit: ConferenceGuestEdit): void {
    apply(withKeys(applyConferenceGuestEdit(value, edit), keysAfter(keys, edit)));
  }
  const changeSource = (text: string) => apply(withKeysByName(text, description));
  return {
    read,
    keys,
    changeGuest,
    // A whole description that is pasted as the body can bring its own guests.
    changeBody: (body: string) => changeSource(replaceConferenceBody(value, body)),
    changeSource,
    /**
     * Sets the photo of a guest after an upload. The guest is found by key, because the list may have changed during
     * the upload.
     */
    changeAvatar(key: string, address: string): void {
      const index = keys.indexOf(key);
      if (index >= 0) changeGuest({ type: 'field', index, field: 'avatar_url', value: address });
    },
  };
}
