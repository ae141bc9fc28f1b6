/*
 * Shows a sheet that turns an audio file into a new voiceprint or into a further sample of an
 * existing one. The sheet is open while `upload` is set, and the form is mounted only then, so
 * closing it discards what was entered. The outer component owns the one-at-a-time guard, because
 * both the sheet and the form must know whether a save is running. Submitting runs `save`, which
 * passes the speaker to `enroll` and hands the result to `onSaved`.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ProfileRelation } from '#models/people/relation.ts';
import { longestSpeakerName } from '#models/speakers/speakerNames.ts';
import type { Voiceprint } from '#models/speakers/voiceprint.ts';
import type { VoiceprintRegistrationResult } from '#models/speakers/voiceprintRegistration.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { Button } from '#ui/base/Button.tsx';
import { type RunAlone, useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FileAudioIcon, UploadIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useFormChanges } from '#ui/saving/formChanges.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { RelationSelect } from '../RelationSelect.tsx';
import { SpeakerSubjectPicker } from '../SpeakerSubjectPicker.tsx';
import { voiceprintName } from '../voiceprints/voiceprintName.ts';
import { useFileEnrollment } from './useFileEnrollment.ts';

/** Audio file with a person's voice. */
export interface VoiceUpload {
  file: File;
  /** Voiceprint to which the sample is added. Undefined for a new voiceprint. */
  target?: Voiceprint;
}

interface UploadProps {
  relations: readonly ProfileRelation[];
  /** Set if the voice must be another person's, because the user's own voiceprint exists already. */
  isForOthers: boolean;
  onSaved: (voiceprint: VoiceprintRegistrationResult) => void;
  onClose: () => void;
}

function UploadForm({
  file,
  target,
  relations,
  isForOthers,
  onSaved,
  uploading,
  runAlone,
}: UploadProps & VoiceUpload & { uploading: boolean; runAlone: RunAlone }) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const [name, setName] = useState('');
  // The starting values for detecting changes. They are held in state so that they stay the same
  // even if `isForOthers` changes while the form is open.
  const [before] = useState({ subject: isForOthers ? 'other' : 'self', relationId: '' } as const);
  const [subject, setSubject] = useState<'self' | 'other'>(before.subject);
  const [relationId, setRelationId] = useState('');
  // `isSent` becomes true once the file is uploaded and the request is built, not on the click. If
  // the upload itself fails, the fields can therefore be edited again before the next attempt.
  const { enroll, isSent } = useFileEnrollment(file);
  // A retry sends the first request again, so its fields can't change any more.
  const isSettled = uploading || isSent;
  useFormChanges<{ subject: string; relationId: string }>({ subject, relationId }, before);

  // With a target, only its id is sent, since name and subject belong to the existing voiceprint.
  // On a retry `enroll` ignores this value and uses the request it has kept.
  const speaker = target
    ? { merge_into_feature_id: target.feature_id }
    : {
        display_name: normalizeName(name),
        subject,
        link_relation_id: subject === 'other' ? relationId : '',
      };

  // Tells the form whether the upload was saved. Failures are reported here and don't reach the
  // caller.
  async function save(): Promise<boolean> {
    // Must be taken before the first `await`, so that it refers to the session in which the user
    // pressed the button. If the session has changed by the time the response arrives, `onSaved`
    // isn't called.
    const isSameSession = sessionGuard();
    try {
      const voiceprint = await enroll(speaker);
      if (isSameSession()) onSaved(voiceprint);
      return true;
    } catch (failure) {
      // An abort means that the user cancelled or the account changed, so there is nothing to
      // report, but the result is still false.
      if (!isAbortError(failure)) report(failure, { fallback: t('common.saveFailed') });
      return false;
    }
  }

  return (
    <Form className="grid gap-4 text-sm" onSubmit={async () => (await runAlone(save)) ?? false}>
      <p className="flex items-center gap-2 text-muted">
        <FileAudioIcon size={16} className="shrink-0" />
        <span className="truncate">{stripBidiMarks(file.name)}</span>
      </p>
      {!target && (
        <fieldset disabled={isSettled} className="grid gap-4">
          <TextField
            value={name}
            placeholder={t('settings.vpNamePlaceholder')}
            aria-label={t('settings.vpNamePlaceholder')}
            maxLength={longestSpeakerName}
            data-autofocus
            onChange={(event) => setName(event.target.value)}
          />
          {!isForOthers && (
            <SpeakerSubjectPicker
              subject={subject}
              disabled={isSettled}
              onChange={(chosen) => {
                setSubject(chosen);
                // The relation select is hidden for the user's own voice, so a relation chosen
                // earlier would linger unseen. After choosing 'other', a person and then 'self',
                // the values equal `before` again, and switching back to 'other' starts without a
                // person.
                if (chosen === 'self') setRelationId('');
              }}
            />
          )}
          {subject === 'other' && (
            <RelationSelect
              label={t('settings.vpLinkedPerson')}
              noneLabel={t('settings.vpNoRelation')}
              relations={relations}
              value={relationId}
              onChange={setRelationId}
            />
          )}
        </fieldset>
      )}
      <Button
        type="submit"
        className="justify-self-end"
        loading={uploading}
        disabled={!target && !normalizeName(name)}
      >
        <UploadIcon size={16} />
        {t('common.save')}
      </Button>
    </Form>
  );
}

/** Creates a voiceprint from an audio file, or adds the file to an existing voiceprint. */
export function VoiceprintUploadSheet({
  upload,
  ...props
}: UploadProps & { upload?: VoiceUpload }) {
  const { t } = useTranslation();
  const [uploading, runAlone] = useOneAtATime();
  // Undefined without a target, which also selects the title for a new voiceprint.
  const name = upload?.target && voiceprintName(upload.target);
  return (
    <EditorSheet
      open={upload !== undefined}
      saving={uploading}
      onClose={props.onClose}
      title={name ? t('settings.vpMergeTitle', { name }) : t('settings.vpUploadTitle')}
      width="min(26rem, 100%)"
    >
      {upload && <UploadForm {...props} {...upload} uploading={uploading} runAlone={runAlone} />}
    </EditorSheet>
  );
}
