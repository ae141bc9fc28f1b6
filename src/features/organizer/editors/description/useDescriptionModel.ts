import { useMemo, useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { parseConferenceFrontMatter } from '#features/conference/guests/frontMatter.ts';
import {
  applyConferenceGuestEdit,
  type ConferenceGuestEdit,
} from '#features/conference/guests/guestEdit.ts';
import { replaceConferenceBody } from '#features/conference/guests/replaceBody.ts';

const newKeys = (count: number): string[] => Array.from({ length: count }, randomUuid);

/** The keys as the edit leaves the guests that they belong to. */
function keysAfter(keys: string[], edit: ConferenceGuestEdit): string[] {
  if (edit.type === 'add') return [...keys, randomUuid()];
  if (edit.type === 'remove') return keys.toSpliced(edit.index, 1);
  if (edit.type !== 'move') return keys;
  const { index, offset } = edit;
  return keys.toSpliced(index, 1).toSpliced(index + offset, 0, keys[index]!);
}

/**
 * The description of a conference in its parts, and what changes them. Each guest has a key for as long as the
 * description is changed here; one that comes from elsewhere is about others.
 */
export function useDescriptionModel(value: string, onChange: (description: string) => void) {
  const read = useMemo(() => parseConferenceFrontMatter(value), [value]);
  const [own, setOwn] = useState(() => ({ text: value, keys: newKeys(read.guests.length) }));
  if (own.text !== value) setOwn({ text: value, keys: newKeys(read.guests.length) });

  function apply(text: string, keys: string[]): void {
    if (text === value) return;
    setOwn({ text, keys });
    onChange(text);
  }
  function changeGuest(edit: ConferenceGuestEdit): void {
    const text = applyConferenceGuestEdit(value, edit);
    if (text !== value) apply(text, keysAfter(own.keys, edit));
  }
  return {
    read,
    keys: own.keys,
    changeGuest,
    changeBody: (body: string) => apply(replaceConferenceBody(value, body), own.keys),
    /** Whoever stands where they stood is the same guest. */
    changeSource(text: string): void {
      const { guests } = parseConferenceFrontMatter(text);
      const isSame = (name: string, index: number) => name === read.guests[index]?.name;
      apply(
        text,
        guests.map(({ name }, index) => (isSame(name, index) ? own.keys[index]! : randomUuid())),
      );
    },
    /** For a picture that arrives later: its guest may have moved by then, or gone. */
    changeAvatar(key: string, address: string): void {
      const index = own.keys.indexOf(key);
      if (index >= 0) changeGuest({ type: 'field', index, field: 'avatar_url', value: address });
    },
  };
}
