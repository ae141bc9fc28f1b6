/*
 * Draws the icons of the navigation in two styles that share one table of icons and tones. Each
 * component looks up its item there and builds the class of the tile from the tone. The first
 * expresses its state in class names, the second mostly in data attributes, so their style rules
 * can't be swapped.
 */
import { cn } from '#ui/base/cn.ts';
import {
  AudioLinesIcon,
  type IconComponent,
  MessagesSquareIcon,
  NotebookTabsIcon,
  PersonIcon,
} from '#ui/icons/icons.ts';
import type { SkinSlots } from '#ui/slots/slots.ts';

/**
 * The value type includes undefined because any string can be a key, which makes the compiler
 * demand a check for an unlisted item.
 */
const entries: Record<string, { Icon: IconComponent; tone: string } | undefined> = {
  record: { Icon: AudioLinesIcon, tone: 'brand' },
  timeline: { Icon: NotebookTabsIcon, tone: 'blue' },
  chat: { Icon: MessagesSquareIcon, tone: 'plum' },
  profile: { Icon: PersonIcon, tone: 'green' },
};

/** Draws a navigation icon on a coloured tile. */
export function DoudouNavTile({ item, active, variant }: SkinSlots['nav.icon']) {
  // For an unlisted item the tile keeps its base class but has no tone and no icon.
  const entry = entries[item];
  const isMobile = variant === 'mobile';
  return (
    <span
      className={cn(
        'vl-doudou-icon',
        entry && `vl-doudou-icon--${entry.tone}`,
        isMobile && 'vl-doudou-icon--mobile',
        active && 'is-active',
      )}
      aria-hidden
    >
      {entry && <entry.Icon size={isMobile ? 16 : 18} strokeWidth={2} />}
    </span>
  );
}

/** Draws a navigation icon on a coloured tile with cat ears. The icon also shows whether a recording is running. */
export function DoudouEaredNavTile({
  item,
  active,
  variant = 'sidebar',
  recording,
}: SkinSlots['nav.icon']) {
  // React would write a false data attribute as the text "false", which a selector for the mere
  // attribute still matches. That is why an inactive tile passes undefined, which leaves
  // data-active out.
  const entry = entries[item];
  return (
    <span
      className={cn('vl-doudou-icon', entry && `vl-doudou-icon--${entry.tone}`)}
      data-variant={variant}
      data-active={active || undefined}
      aria-hidden
    >
      {entry && (
        <entry.Icon
          className={recording ? 'vl-nav-recording-wave' : undefined}
          data-variant={variant}
          size={variant === 'mobile' ? 15 : 16}
          strokeWidth={2}
        />
      )}
    </span>
  );
}
