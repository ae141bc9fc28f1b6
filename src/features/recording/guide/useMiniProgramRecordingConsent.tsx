import { type ReactNode, useState } from 'react';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { useTranslation } from '#i18n/texts.ts';
import { ConfirmDialog } from '#ui/sheet/ConfirmDialog.tsx';

export interface MiniProgramRecordingConsent {
  miniProgram: boolean;
  /** Runs the action at once, or after the user has agreed. */
  beforeRecording: (action: () => unknown) => void;
  dialog: ReactNode;
}

/**
 * Asks for consent before each recording in the mini program, because the recording stops when the user leaves its
 * page.
 */
export function useMiniProgramRecordingConsent(): MiniProgramRecordingConsent {
  const { t } = useTranslation();
  const miniProgram = useIsMiniProgram();
  const [waiting, setWaiting] = useState<{ action: () => unknown }>();
  return {
    miniProgram,
    beforeRecording(action) {
      if (miniProgram) setWaiting((before) => before ?? { action });
      else void action();
    },
    dialog: (
      <ConfirmDialog
        open={waiting !== undefined}
        title={t('miniProgramRecording.title')}
        description={t('miniProgramRecording.description')}
        confirmLabel={t('miniProgramRecording.start')}
        onConfirm={() => {
          setWaiting(undefined);
          void waiting?.action();
        }}
        onCancel={() => setWaiting(undefined)}
      />
    ),
  };
}
