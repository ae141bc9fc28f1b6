import { useNavigationType } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useKeyedSaving } from '../../useKeyedSaving.ts';
import { ConferenceForm } from './ConferenceForm.tsx';

interface ConferenceEditorDialogProps {
  open: boolean;
  conference: ConferenceRecord;
  onChanged: () => Promise<void>;
  onClose: () => void;
}

/** Shows the window in which an organizer edits the data and the description of a conference. */
export function ConferenceEditorDialog({
  open,
  conference,
  onChanged,
  onClose,
}: ConferenceEditorDialogProps) {
  const { t } = useTranslation();
  const { pending, save } = useKeyedSaving();
  /** Whether the browser's back button has closed the window, which then didn't ask about unsaved text. */
  const hasGoneBack = useNavigationType() === 'POP';
  return (
    <EditorSheet
      title={t('conference.manage.editConference')}
      width={1280}
      height="calc(100dvh - 32px)"
      open={open}
      saving={pending !== ''}
      offersUnsaved={hasGoneBack}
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
