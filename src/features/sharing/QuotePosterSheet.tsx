import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

interface QuotePosterSheetProps {
  open: boolean;
  onClose: () => void;
  momentId: number;
  title: string;
  quote: string;
}

/** Makes a picture of a sentence from a moment. */
export const QuotePosterSheet: FunctionComponent<QuotePosterSheetProps> = ({
  open,
  onClose,
  quote,
}) => {
  const { t } = useTranslation();
  return (
    <FloatingSheet open={open} onClose={onClose} title={t('quotePoster.create')}>
      <blockquote className="text-lg">{quote}</blockquote>
      <p className="mt-4 text-muted">{t('notBuilt.hint')}</p>
    </FloatingSheet>
  );
};
