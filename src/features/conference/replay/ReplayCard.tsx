import './replay.css';
import type { ReactNode } from 'react';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Card, CardContent, CardTitle } from '#ui/common/Card.tsx';

interface ReplayCardProps {
  title: string;
  icon?: ReactNode;
  /** Something is on its way. */
  busy: boolean;
  /** At the end of the title's line. */
  note?: ReactNode;
  children: ReactNode;
}

/** Holds the player of a broadcast that is over. */
export const ReplayCard = ({ title, icon, busy, note, children }: ReplayCardProps) => (
  <Card className="vl-replay">
    <header className="vl-replay__header">
      {icon}
      <CardTitle className="text-sm">{title}</CardTitle>
      {busy && <Spinner size={14} />}
      {note && <span className="ms-auto text-xs text-muted tabular-nums">{note}</span>}
    </header>
    <CardContent className="vl-replay__content">{children}</CardContent>
  </Card>
);
