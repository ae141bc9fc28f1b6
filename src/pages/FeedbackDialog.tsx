import '#unbuilt.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

interface FeedbackDialogProps {
  open: boolean;
  onClose: () => void;
  /** Speaks to somebody about their own use, not about a conference. */
  personal?: boolean;
}

export function FeedbackDialog({ open, onClose }: FeedbackDialogProps) {
  const { t } = useTranslation();
  return (
    <FloatingSheet open={open} onClose={onClose} title={t('feedback.title')}>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </FloatingSheet>
  );
}
