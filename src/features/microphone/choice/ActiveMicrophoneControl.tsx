/*
 * Shows the name of a microphone and whether it is paused or muted. The component keeps no state
 * of its own, so the icon and the text follow directly from what the caller passes.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { MicIcon, MicOffIcon } from '#ui/icons/icons.ts';
import type { MicrophoneDevice } from '../devices/devices.ts';

export interface ActiveMicrophoneControlProps {
  microphone?: MicrophoneDevice;
  paused: boolean;
  isMuted?: boolean;
  /** Set to show everything on one line. */
  compact?: boolean;
}

export function ActiveMicrophoneControl({
  microphone,
  paused,
  isMuted = false,
  compact = false,
}: ActiveMicrophoneControlProps) {
  const { t } = useTranslation();
  // The icon depends on muting alone, but the text prefers the pause: if both are set, a
  // crossed-out microphone stands beside the text for paused.
  const Icon = isMuted ? MicOffIcon : MicIcon;
  const label = microphone?.label || t('microphone.source');
  return (
    <div className="flex min-w-0 items-center gap-2 text-sm text-muted">
      <Icon size={14} aria-hidden className="shrink-0" />
      <span
        data-tooltip={compact ? label : undefined}
        className={cn('min-w-0', compact ? 'truncate' : 'wrap-anywhere')}
      >
        {label}
      </span>
      <output className="ml-auto max-w-2/3 shrink-0 hyphens-auto wrap-anywhere">
        {paused ? t('microphone.paused') : isMuted && t('microphone.muted')}
      </output>
    </div>
  );
}
