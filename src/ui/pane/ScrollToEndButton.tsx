import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { ArrowDownToLineIcon } from '#ui/icons/icons.ts';

/** A button that scrolls to the end of a text. Shown after the user has scrolled away from the end. */
export function ScrollToEndButton({ onClick }: { onClick: () => void }) {
  const { t } = useTranslation();
  return (
    <Button
      variant="outline"
      size="icon-sm"
      aria-label={t('chat.scrollToBottom')}
      className="absolute right-4 bottom-4 rounded-full bg-raised shadow-md"
      onClick={onClick}
    >
      <ArrowDownToLineIcon size={16} />
    </Button>
  );
}
