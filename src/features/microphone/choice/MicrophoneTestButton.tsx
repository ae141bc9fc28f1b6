import { Button } from '#ui/base/Button.tsx';
import { onceClicked } from '#ui/base/onceClicked.ts';
import { useTranslation } from '#texts/texts.ts';
import { AudioLinesIcon, SquareIcon } from '#ui/icons/icons.ts';

interface MicrophoneTestButtonProps {
  testing: boolean;
  disabled?: boolean;
  onClick: () => void;
}

export function MicrophoneTestButton({ testing, disabled, onClick }: MicrophoneTestButtonProps) {
  const { t } = useTranslation();
  return (
    <Button
      variant="secondary"
      size="sm"
      aria-pressed={testing}
      disabled={disabled}
      onClick={onceClicked(onClick)}
    >
      {testing ? <SquareIcon size={12} fill="currentColor" /> : <AudioLinesIcon size={14} />}
      {t(testing ? 'microphone.stopTest' : 'microphone.test')}
    </Button>
  );
}
