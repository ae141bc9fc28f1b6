import '#base/unbuilt.ts';
import type { FunctionComponent, ReactNode } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

interface ShareSheetProps {
  open: boolean;
  onClose: () => void;
  momentId: number;
  title: string;
  hasRecording: boolean;
  /** Saves the moment as a picture instead. */
  imageShare?: ReactNode;
  /** A link to a recording that still runs shows what is added to it. */
  contentMode?: 'follow_recording';
}

/** Makes links to a moment for people without an account. */
export const ShareSheet: FunctionComponent<ShareSheetProps> = ({
  open,
  onClose,
  title,
  imageShare,
}) => {
  const { t } = useTranslation();
  return (
    <FloatingSheet open={open} onClose={onClose} title={title}>
      <div className="grid gap-5">
        {imageShare}
        <p className="text-muted">{t('notBuilt.hint')}</p>
      </div>
    </FloatingSheet>
  );
};
