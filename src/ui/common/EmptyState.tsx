import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { InboxIcon, type IconComponent } from '#ui/icons/icons.ts';
import type { StateArtKind } from '#ui/motion/stateArt.ts';
import { StateArt } from '#ui/motion/StateArt.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';

interface EmptyStateProps {
  title: ReactNode;
  hint?: ReactNode;
  /** What the user can do now, for example a button that creates the first item. */
  action?: ReactNode;
  icon?: IconComponent;
  art?: StateArtKind;
  /** A smaller version with only an icon, for a part of a page. */
  compact?: boolean;
}

/** Shown in place of an empty list, to explain what will appear there. */
export function EmptyState({
  title,
  hint,
  action,
  icon: Icon = InboxIcon,
  art,
  compact = false,
}: EmptyStateProps) {
  const withArt = art !== undefined && !compact;
  return (
    <div
      className={cn(
        'vl-empty-state',
        compact && 'vl-empty-state--compact',
        withArt && 'vl-empty-state--art',
      )}
    >
      <div className="vl-empty-state__visual" aria-hidden>
        {compact ? (
          <Icon size={24} strokeWidth={1.6} />
        ) : (
          <SkinSlot
            name="empty.generic"
            size={64}
            fallback={withArt ? <StateArt kind={art} /> : <Icon size={36} strokeWidth={1.6} />}
          />
        )}
      </div>
      <div className="vl-empty-state__copy">
        <h2 className="vl-empty-state__title">{title}</h2>
        {hint && <p className="vl-empty-state__hint">{hint}</p>}
      </div>
      {action && <div className="vl-empty-state__action">{action}</div>}
    </div>
  );
}
