import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';

interface SpeakerSubjectBadgeProps {
  /** "self" for the user, "other" for another person. Any other value counts as unknown. */
  subject?: string;
  showUnknown?: boolean;
}

const looks = {
  self: { textKey: 'common.speakerSelf', className: 'bg-accent-soft text-accent-dark' },
  other: { textKey: 'common.speakerOther', className: 'bg-blue/10 text-blue' },
  unknown: { textKey: 'common.speakerUnknown', className: 'bg-surface text-muted' },
} as const;

/** Shows next to a name whether the speaker is the user. */
export function SpeakerSubjectBadge({ subject, showUnknown = false }: SpeakerSubjectBadgeProps) {
  const { t } = useTranslation();
  const isKnown = subject === 'self' || subject === 'other';
  if (!isKnown && !showUnknown) return null;
  const { textKey, className } = looks[isKnown ? subject : 'unknown'];
  return (
    <span className={cn('shrink-0 rounded-full px-1.5 text-xs font-medium', className)}>
      {t(textKey)}
    </span>
  );
}
