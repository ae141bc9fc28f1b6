/*
 * Draws one recent moment as a card in a list item, with a single link to `to` around all of its
 * content. The caller supplies the finished title and date element, while the display hook derives
 * the status, the live flag and the preview from the moment.
 */
import type { ReactNode } from 'react';
import type { Moment } from '#models/moments/moment.ts';
import { RowHit } from '#ui/list/RowHit.tsx';
import { MomentTypeIcon } from '../../display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '../../display/useMomentDisplay.ts';

export interface RecentMomentProps {
  moment: Moment;
  title: string;
  date: ReactNode;
  to: string;
}

export function RecentMomentCard({ moment, title, date, to }: RecentMomentProps) {
  // An empty preview renders no element, so the card's grid leaves no gap below the title.
  const { status, live, preview } = useMomentDisplay(moment);
  return (
    <li data-type={moment.type} data-status={status}>
      <RowHit
        className="vl-card grid w-full gap-1 px-4 py-3 text-left text-sm transition-colors hover:border-line-strong"
        to={to}
      >
        <span className="flex items-center gap-1.5 text-xs text-muted">
          <MomentTypeIcon moment={moment} live={live} />
          {date}
        </span>
        <span className="truncate font-medium">{title}</span>
        {preview && (
          <span className="line-clamp-2 text-xs wrap-anywhere text-muted">{preview}</span>
        )}
      </RowHit>
    </li>
  );
}
