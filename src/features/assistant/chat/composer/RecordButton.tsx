/*
 * Draws the button that starts a recording for the composer's thread, using the thread's key and
 * project.
 */
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { DiscIcon } from '#ui/icons/icons.ts';
import { useRecordInThread } from '../meeting/useRecordInThread.ts';
import type { Composer } from './useComposer.ts';

/** Records a meeting that the thread is about. */
export function RecordButton({ composer }: { composer: Composer }) {
  const { t } = useTranslation();
  const { key, projectId } = composer.thread;
  // While `capturing` is true, the button is disabled and its tooltip changes to the busy text.
  // The accessible name stays the same.
  const { capturing, record } = useRecordInThread(key, projectId);
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      disabled={composer.busy || capturing}
      aria-label={t('ui2.shell.meeting.recordHere')}
      tooltip={t(capturing ? 'ui2.shell.meeting.recordHereBusy' : 'ui2.shell.meeting.recordHere')}
      onClick={() => void record()}
    >
      <DiscIcon size={17} />
    </Button>
  );
}
