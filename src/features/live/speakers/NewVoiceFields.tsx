/*
 * Edits the name, the subject and the relation of a new voice as one value that the parent holds.
 * Each change goes out through `onChange` as a whole `NewVoice`, and shows only once it comes back
 * as `voice`. The parts depend on one another: a chosen relation supplies the name and locks the
 * text field, and choosing the subject may replace both.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { nameOfSubject } from '#features/speakers/nameOfSubject.ts';
import { RelationSelect } from '#features/speakers/RelationSelect.tsx';
import { SpeakerSubjectPicker } from '#features/speakers/SpeakerSubjectPicker.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { TextField } from '#ui/form/TextField.tsx';

export interface NewVoice {
  name: string;
  subject: SpeakerSubjectName;
  /** The id of the person among the user's relations. Empty if there is none. */
  relationId: string;
}

/**
 * The starting value. The subject picker reports only 'self' or 'other', so the user can't go back
 * to 'unspecified'.
 */
export const noVoice: NewVoice = { name: '', subject: 'unspecified', relationId: '' };

interface NewVoiceFieldsProps {
  voice: NewVoice;
  onChange: (voice: NewVoice) => void;
  relations: readonly ProfileRelation[];
  disabled: boolean;
  /** Whether the name field gets the focus. Set if there are no known voices to choose from. */
  hasFocus: boolean;
}

/** The fields for the owner of a voice that the service doesn't know. */
export function NewVoiceFields({
  voice,
  onChange,
  relations,
  disabled,
  hasFocus,
}: NewVoiceFieldsProps) {
  const { t } = useTranslation();
  const { name, subject, relationId } = voice;
  const ownName = useAuthStore(({ user }) => getUserDisplayName(user));

  // Choosing 'self' drops a relation together with the name, which belongs to that person. With
  // relation 'r1' and name 'Agnes', 'self' clears the relation and passes '' to `nameOfSubject`,
  // while 'other' keeps 'r1' and passes 'Agnes'.
  function chooseSubject(chosen: 'self' | 'other'): void {
    const isTaken = chosen === 'self' && relationId !== '';
    onChange({
      subject: chosen,
      relationId: isTaken ? '' : relationId,
      name: nameOfSubject(chosen, isTaken ? '' : name, '', ownName),
    });
  }

  // An id that isn't among the relations keeps the current name. With '' the text field is
  // unlocked and still holds the last name, ready for editing.
  function chooseRelation(id: string): void {
    const relation = relations.find(({ relation_id }) => relation_id === id);
    onChange({ ...voice, relationId: id, name: relation?.person_name ?? name });
  }

  return (
    <fieldset disabled={disabled} className="grid gap-3">
      <TextField
        label={t('speakerReview.name')}
        value={name}
        maxLength={longestSpeakerName}
        autoFocus={hasFocus}
        disabled={disabled || relationId !== ''}
        onChange={(event) => onChange({ ...voice, name: event.target.value })}
      />
      <SpeakerSubjectPicker subject={subject} disabled={disabled} onChange={chooseSubject} />
      {subject === 'other' && (
        <RelationSelect
          label={t('speakerCorrection.relation')}
          noneLabel={t('speakerCorrection.noRelation')}
          relations={relations}
          value={relationId}
          onChange={chooseRelation}
        />
      )}
    </fieldset>
  );
}
