/*
 * Shows the form in which the user names a suggested voice, says whose it is, and decides whether
 * to link it to a suggested person. The outer sheet opens and closes with the suggestion, and the
 * inner form holds what the user has entered so far. Submitting sends nothing to the service from
 * here: it passes the suggestion and the chosen values to `onCreate`, and the parent does the
 * rest.
 */
import { useId, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { SpeakerSubjectPicker } from '#features/speakers/SpeakerSubjectPicker.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { SpeakerSubjectName } from '#schema/readers/speakerSubject.ts';
import { isNameless } from '#ui/environment/speakerLabel.ts';
import { Checkbox } from '#ui/form/Checkbox.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import type { VoiceprintOverride } from './actions/calls.ts';
import type { Suggestion } from './suggestion.ts';

interface NamingProps {
  suggestion: Suggestion;
  onClose: () => void;
  onCreate: (suggestion: Suggestion, override: VoiceprintOverride) => void;
}

/**
 * The state takes its initial values from the suggestion when the form mounts. Later versions of
 * the same suggestion don't overwrite what the user has typed.
 */
function VoiceNaming({ suggestion, onClose, onCreate }: NamingProps) {
  const { t } = useTranslation();
  const subjectLabel = useId();
  // Can't be undefined here, because the sheet renders this form only for a suggestion with a
  // voiceprint.
  const voice = suggestion.voiceprint!;
  const { suggested_relation_id, suggested_relation_name } = voice;
  const [name, setName] = useState(voice.suggested_display_name);
  const [subject, setSubject] = useState<SpeakerSubjectName>(voice.speaker_subject);
  const [isLinked, setIsLinked] = useState(true);
  // Only the voice of another person can be linked. `isLinked` keeps the user's choice separately:
  // if it is true and the subject changes to `self`, the checkbox is cleared and disabled, and it
  // is checked again once the subject returns to `other`.
  const linksPerson = isLinked && subject === 'other';
  // Quotes the first occurrence only. Without occurrences, or with an empty text, the form leaves
  // out the quote.
  const sample = voice.occurrences[0]?.sample_text;
  const isReady = !isNameless(name) && subject !== 'unspecified';

  // Spreading `false` adds nothing, so without a link the override has no relation fields at all.
  const create = () =>
    onCreate(suggestion, {
      suggested_display_name: normalizeName(name),
      speaker_subject: subject,
      ...(linksPerson && { suggested_relation_id, suggested_relation_name }),
    });

  return (
    <form
      className="grid gap-4 text-sm"
      onSubmit={(event) => {
        // Keeps the browser from submitting the form itself, which would load the page anew.
        event.preventDefault();
        // Checked here as well as on the button, so that no path to submitting gets past an
        // incomplete form.
        if (isReady) create();
      }}
    >
      <p className="text-muted">{t('suggestions.voiceprint.sheetHint')}</p>
      {sample && (
        <figure className="grid gap-1">
          <figcaption className="text-xs text-faint">{t('summary.genericEvidence')}</figcaption>
          <blockquote className="border-s-2 border-line ps-3">{sample}</blockquote>
        </figure>
      )}
      <TextField
        data-autofocus
        aria-label={t('settings.vpNamePlaceholder')}
        placeholder={t('settings.vpNamePlaceholder')}
        maxLength={60}
        value={name}
        onChange={(event) => setName(event.target.value)}
      />
      <fieldset aria-labelledby={subjectLabel} className="grid gap-1.5">
        <span id={subjectLabel} className="vl-label">
          {t('settings.vpSubjectLabel')}
        </span>
        <SpeakerSubjectPicker subject={subject} onChange={setSubject} />
      </fieldset>
      {suggested_relation_id && (
        <Checkbox checked={linksPerson} disabled={subject !== 'other'} onChange={setIsLinked}>
          {t('suggestions.voiceprint.linkRelation', { name: suggested_relation_name })}
        </Checkbox>
      )}
      <SheetActions busy={false} disabled={!isReady} onCancel={onClose}>
        {t('suggestions.voiceprint.create')}
      </SheetActions>
    </form>
  );
}

/**
 * Replaces the required suggestion of the form with an optional one.
 */
interface VoiceprintSuggestionSheetProps extends Omit<NamingProps, 'suggestion'> {
  /** The suggested voice. The sheet is open while this is set. */
  suggestion?: Suggestion;
}

/** Lets the user name a suggested voice before the service stores its voiceprint. */
export function VoiceprintSuggestionSheet({
  suggestion,
  onClose,
  onCreate,
}: VoiceprintSuggestionSheetProps) {
  const { t } = useTranslation();
  // The key gives each suggestion a fresh form. Without it, switching to another voice would keep
  // the name typed for the previous one. `saving` stays false because the list closes the sheet
  // before it sends the request.
  return (
    <EditorSheet
      saving={false}
      open={suggestion !== undefined}
      title={t('suggestions.voiceprint.sheetTitle')}
      width="min(26rem, 100%)"
      onClose={onClose}
    >
      {suggestion?.voiceprint && (
        <VoiceNaming
          key={suggestion.suggestion_id}
          suggestion={suggestion}
          onClose={onClose}
          onCreate={onCreate}
        />
      )}
    </EditorSheet>
  );
}
