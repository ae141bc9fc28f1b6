/*
 * Shows one row of text fields per speaker and reports each edit as a whole new list through
 * `onChange`; the list itself stays with the parent. Rows are recognised by the identity of their
 * speaker objects, not by an id or index. Typing replaces a speaker object, so its row key has to
 * be handed to the new object before the parent gets the list.
 */
import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { Button } from '#ui/base/Button.tsx';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { PlusIcon } from '#ui/icons/icons.ts';

type Speaker = ConferenceSessionSpeakerRecord;

interface SessionSpeakersEditorProps {
  speakers: Speaker[];
  onChange: (speakers: Speaker[]) => void;
}

const columns = [
  ['name', 'conference.manage.speakerName'],
  ['affiliation', 'conference.manage.speakerAffiliation'],
  ['title', 'conference.manage.speakerTitle'],
] as const satisfies [keyof Speaker, TextKey][];

/** Returns a stable key for each speaker, so that the focus stays in a row when other rows are added or removed. */
function useRowKeys(speakers: Speaker[]) {
  // The state initializer creates the map once per mounted editor. Weak keys let the entries of
  // removed or replaced speakers be collected.
  const [keysBySpeaker] = useState(() => new WeakMap<Speaker, string>());
  function keyOf(speaker: Speaker): string {
    const key = keysBySpeaker.get(speaker) ?? randomUuid();
    // Storing the key makes the next render find it again, as long as the parent passes back the
    // same object. A new random key would remount the row and lose the focus.
    keysBySpeaker.set(speaker, key);
    return key;
  }
  return {
    keys: speakers.map(keyOf),
    inherit: (heir: Speaker, speaker: Speaker) => void keysBySpeaker.set(heir, keyOf(speaker)),
  };
}

/** Edits the speakers of a session. Each speaker has a row. */
export function SessionSpeakersEditor({ speakers, onChange }: SessionSpeakersEditorProps) {
  const { t } = useTranslation();
  const { keys, inherit } = useRowKeys(speakers);

  function change(speaker: Speaker, field: keyof Speaker, text: string): void {
    // A cleared name stays an empty string, while a cleared affiliation or title becomes
    // undefined: emptying "Sail loft" gives `affiliation: undefined`.
    const changed = { ...speaker, [field]: field === 'name' ? text : text || undefined };
    // Has to run before `onChange`, because the next render already asks for the key of the new
    // object.
    inherit(changed, speaker);
    // The other speakers keep their objects, and with them their row keys.
    onChange(speakers.map((each) => (each === speaker ? changed : each)));
  }
  return (
    <div className="grid gap-2">
      {speakers.length > 0 && (
        <div
          aria-hidden
          className="grid grid-cols-[repeat(3,minmax(0,1fr))_2rem] gap-2 text-xs text-muted max-sm:hidden"
        >
          {columns.map(([field, label]) => (
            <span key={field}>{t(label)}</span>
          ))}
        </div>
      )}
      {speakers.map((speaker, index) => (
        <div
          key={keys[index]}
          className="grid grid-cols-[minmax(0,1fr)_2rem] items-center gap-2 max-sm:border-b max-sm:border-line max-sm:pb-3 sm:grid-cols-[repeat(3,minmax(0,1fr))_2rem]"
        >
          {columns.map(([field, label]) => (
            <div key={field} className="max-sm:col-start-1">
              <TextField
                autoFocus={field === 'name' && !speaker.name}
                aria-label={t(label)}
                placeholder={t(label)}
                // Only an empty row may be left out of the saved speakers.
                required={field === 'name' && Boolean(speaker.affiliation || speaker.title)}
                value={speaker[field] ?? ''}
                onChange={({ target }) => change(speaker, field, target.value)}
              />
            </div>
          ))}
          <DeleteIconButton
            className="max-sm:col-start-2 max-sm:row-start-1"
            onClick={() => onChange(speakers.filter((each) => each !== speaker))}
          />
        </div>
      ))}
      <Button
        variant="secondary"
        size="sm"
        className="justify-self-start"
        onClick={() => onChange([...speakers, { name: '' }])}
      >
        <PlusIcon size={14} />
        {t('common.add')}
      </Button>
    </div>
  );
}
