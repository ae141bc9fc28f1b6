/*
 * Opens the microphone settings from a round icon button or from a row of a menu.
 * `useMicrophoneSettings` supplies the action and tells whether there is a page for the settings.
 * Both forms get the same attributes, so they behave alike.
 */
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { GlassIconButton } from '#ui/common/GlassIconButton.tsx';
import { ChevronRightIcon, MicIcon, SettingsIcon } from '#ui/icons/icons.ts';
import { useMicrophoneSettings } from './useMicrophoneSettings.ts';

export interface MicrophoneSettingsButtonProps {
  className?: string;
  /** Set to show the button as a row of a menu, with its name. */
  row?: boolean;
  disabled?: boolean;
  /** Set to leave the microphone out of the icon, because there is one beside the button. */
  plainGlyph?: boolean;
}

/**
 * The cog has the background of the panel, so the microphone's lines don't show through where the
 * two overlap.
 */
const MicrophoneWithCog = () => (
  <span className="relative inline-flex">
    <MicIcon size={18} />
    <SettingsIcon
      size={10}
      strokeWidth={2.5}
      className="absolute -right-1 -bottom-0.5 rounded-full bg-panel"
    />
  </span>
);

export function MicrophoneSettingsButton({
  className,
  row = false,
  disabled = false,
  plainGlyph = false,
}: MicrophoneSettingsButtonProps) {
  const { t } = useTranslation();
  const { hasPage, openSettings } = useMicrophoneSettings();
  const label = t('microphone.settings');
  const glyph = plainGlyph ? <SettingsIcon size={18} /> : <MicrophoneWithCog />;
  // With a page, no dialog is announced. The `as const` keeps the literal type, because a plain
  // string isn't accepted for `aria-haspopup`.
  const attributes = {
    'aria-haspopup': hasPage ? undefined : ('dialog' as const),
    disabled,
    onClick: openSettings,
  };

  // The round form has no visible text, so it needs `aria-label` for its name. The row shows the
  // same label as text.
  if (!row)
    return (
      <GlassIconButton
        {...attributes}
        aria-label={label}
        className={cn('vl-reach relative size-9 rounded-full text-muted hover:text-ink', className)}
      >
        {glyph}
      </GlassIconButton>
    );
  return (
    <button
      {...attributes}
      type="button"
      className={cn(
        '-mx-3 flex min-h-11 items-center gap-3 rounded-md px-3 text-left transition-colors hover:bg-surface disabled:opacity-45',
        className,
      )}
    >
      {glyph}
      <span className="min-w-0 flex-1 font-medium">{label}</span>
      <ChevronRightIcon size={16} className="text-faint" />
    </button>
  );
}
