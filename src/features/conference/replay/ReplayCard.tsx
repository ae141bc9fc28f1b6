import './replay.css';
import type { ReactNode } from 'react';
import { Spinner } from '#ui/base/Spinner.tsx';

interface ReplayCardProps {
  title: string;
  icon?: ReactNode;
  /** Whether something is loading. */
  busy: boolean;
  children: ReactNode;
}

/** Renders the card around the player of a past broadcast. */
export const ReplayCard = ({ title, icon, busy, children }: ReplayCardProps) => (
  <div className="vl-card vl-replay">
    <header className="vl-replay__header">
      {icon}
      <h3 className="text-sm font-semibold">{title}</h3>
      {busy && <Spinner size={14} />}
    </header>
    <div className="vl-replay__content">{children}</div>
  </div>
);
