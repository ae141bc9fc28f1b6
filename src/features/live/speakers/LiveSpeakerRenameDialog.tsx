/*
 * Lets the user type a name for the speaker of one transcript line and save it for a run. The
 * outer dialog owns the saving state, because the sheet needs `saving` as much as the form does.
 * The form gets the current speaker from `useSpeakerRename`, shows that name until the user types,
 * and hands the normalized result to `rename`. Relations and voiceprints only feed the
 * suggestions, so neither loading nor failing there keeps the user from saving.
 */
import { useEffect, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { nameSuggestions } from '#features/speakers/nameSuggestions.ts';
import type { SpeakerMapApi } from '#features/speakers/speakerCorrectionStore.ts';
import { SpeakerNameField } from '#features/speakers/SpeakerNameField.tsx';
import { useRelations } from '#features/speakers/useRelations.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { useTranslation } from '#i18n/texts.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { Form } from '#ui/form/Form.tsx';
import { CheckIcon } from '#ui/icons/icons.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { type Save, useSaving } from '#ui/toast/useSaving.ts';
import { useSpeakerRename } from './useSpeakerRename.ts';

interface RenameProps {
  segment: LiveTranscriptSegment;
  runId: string;
  onClose: () => void;
  /**
   * Passed on to `useSpeakerRename`. The imported `speakerMapApi` takes its place if this is left
   * out.
   */
  speakerMapApi?: SpeakerMapApi;
}

interface RenameFormProps extends RenameProps {
  saving: boolean;
  save: Save;
}

function RenameForm({
  segment,
  runId,
  onClose,
  speakerMapApi: api = speakerMapApi,
  saving,
  save,
}: RenameFormProps) {
  const { t } = useTranslation();
  const { loaded, speaker, mustSendAgain, rename } = useSpeakerRename({
    segment,
    runId,
    api,
    save,
    onSaved: onClose,
  });
  const relations = useRelations().value ?? [];
  const voiceprints = useVoiceprintStore((store) => store.items) ?? [];
  // `void` makes the effect return undefined. React would otherwise take the promise for a cleanup
  // function.
  useEffect(() => void useVoiceprintStore.getState().load(), []);

  // Undefined until the user types or saves, so that the field follows the loaded name until then.
  // An emptied field holds '', which `??` keeps, so clearing the field doesn't bring the old name
  // back.
  const [typed, setTyped] = useState<string>();
  // The `||` also skips an empty `display_name`: with nothing typed and a `display_name` of '',
  // the field shows the label of the line's speaker.
  const name = typed ?? (speaker?.display_name || speakerLabel(segment.speaker));
  // Without a loaded speaker there is nothing to rename, even if the field already shows a label.
  const canSave = !loaded.loading && speaker !== undefined && normalizeName(name) !== '';

  async function saveName(): Promise<boolean> {
    if (!canSave) return false;
    // Keep the typed name, even if the map has to be loaded again.
    setTyped(name);
    return rename(normalizeName(name));
  }

  return (
    <Form className="grid gap-4" onSubmit={saveName}>
      {loaded.loading && <Spinner />}
      {loaded.error !== undefined && <ErrorNotice message={errorMessage(loaded.error)} />}
      <SpeakerNameField
        value={name}
        onChange={setTyped}
        suggestions={nameSuggestions(name, relations, voiceprints)}
        disabled={saving || mustSendAgain}
      />
      {!loaded.loading && !speaker && (
        <div className="flex items-center gap-3 text-sm text-muted">
          {loaded.error === undefined && <p>{t('speakerReview.runUnavailable')}</p>}
          <Button variant="secondary" size="sm" onClick={() => void loaded.reload()}>
            {t('common.retry')}
          </Button>
        </div>
      )}
      <SheetActions busy={saving} disabled={!canSave} onCancel={onClose}>
        <CheckIcon size={16} />
        {t(mustSendAgain ? 'common.retry' : 'common.save')}
      </SheetActions>
    </Form>
  );
}

export function LiveSpeakerRenameDialog({
  open = true,
  onClose,
  ...speaker
}: RenameProps & { open?: boolean }) {
  const { t } = useTranslation();
  const { saving, save } = useSaving();
  return (
    <EditorSheet
      open={open}
      saving={saving}
      onClose={onClose}
      title={t('speakerCorrection.title')}
      width={420}
    >
      <RenameForm {...speaker} onClose={onClose} saving={saving} save={save} />
    </EditorSheet>
  );
}
