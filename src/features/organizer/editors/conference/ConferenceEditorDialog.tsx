import type { ConferenceRecord } from '#records/conferences/conference.ts';
import { useTranslation } from '#texts/texts.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useKeyedSaving } from '../../useKeyedSaving.ts';
import { ConferenceForm } from './ConferenceForm.tsx';

interface ConferenceEditorDialogProps {
  open: boolean;
  conference: ConferenceRecord;
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/** The window in which an organizer says what a conference is. */
export function ConferenceEditorDialog({
  open,
  conference,
  onChanged,
  onClose,
}: ConferenceEditorDialogProps) {
  const { t } = useTranslation();
  const { pending, save } = useKeyedSaving();
  return (
    <EditorSheet
      kind="conference"
      title={t('conference.manage.editConference')}
      width={1280}
      open={open}
      saving={pending !== ''}
      onClose={onClose}
    >
      <ConferenceForm
        conference={conference}
        pending={pending}
        save={save}
        onChanged={onChanged}
        onClose={onClose}
      />
    </EditorSheet>
  );
}
