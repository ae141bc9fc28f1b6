/*
 * Renders a row as a link to its section or, if `onChoose` is set, as a button. Both get the same
 * attributes and content, so they look alike.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { ChevronRightIcon, type IconComponent } from '#ui/icons/icons.ts';

interface SectionItemProps {
  to: string;
  titleKey: TextKey;
  icon: IconComponent;
  current?: boolean;
  /** If set, this is called instead of opening `to`. */
  onChoose?: () => void;
  /** Replaces the background of the current item. */
  mark?: ReactNode;
}

/** Shows a section in a list of sections. */
export function SectionItem({
  to,
  titleKey,
  icon: Icon,
  current = false,
  onChoose,
  mark,
}: SectionItemProps) {
  const { t } = useTranslation();
  // The `aria-[current]` styles match whenever the attribute is present, even with the value
  // "false". It must therefore be undefined for other items, so that React leaves it out.
  const look = {
    'aria-current': current ? ('page' as const) : undefined,
    className: cn(
      'group relative flex min-h-12 items-center gap-3 px-4 py-2.5 text-left font-medium transition-colors lg:min-h-10 lg:rounded-md lg:px-3 lg:py-2 lg:text-muted lg:hover:text-ink lg:aria-[current]:text-ink',
      !mark && 'hover:bg-surface aria-[current]:bg-surface',
    ),
  };
  // The mark comes first and the other parts are `relative`, so they are painted above a
  // positioned mark.
  const content = (
    <>
      {current && mark}
      <Icon
        size={16}
        aria-hidden
        className="relative shrink-0 text-muted group-aria-[current]:text-accent"
      />
      <span className="relative min-w-0 flex-1 wrap-anywhere">{t(titleKey)}</span>
      <ChevronRightIcon size={14} aria-hidden className="relative shrink-0 text-faint" />
    </>
  );
  if (!onChoose) {
    return (
      <Link to={to} {...look}>
        {content}
      </Link>
    );
  }
  return (
    <button type="button" {...look} onClick={onChoose}>
      {content}
    </button>
  );
}
