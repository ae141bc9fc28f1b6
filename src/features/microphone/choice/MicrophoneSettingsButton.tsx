import { cn } from '#ui/base/cn.ts';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { useTranslation } from '#texts/texts.ts';
import { SettingsIcon } from '#ui/icons/icons.ts';
import { useMicrophoneSettings } from './useMicrophoneSettings.ts';

interface MicrophoneSettingsButtonProps {
  className?: string;
  disabled: boolean;
}

/** The way to the settings of the microphone. */
export function MicrophoneSettingsButton({ className, disabled }: MicrophoneSettingsButtonProps) {
  const { t } = useTranslation();
  const { hasPage, openSettings } = useMicrophoneSettings();
  return (
    <GlassIconButton
      aria-label={t('microphone.settings')}
      aria-haspopup={hasPage ? undefined : 'dialog'}
      disabled={disabled}
      className={cn('vl-reach relative size-9 rounded-md text-muted hover:text-ink', className)}
      onClick={openSettings}
    >
      <SettingsIcon size={18} />
    </GlassIconButton>
  );
}
