import '#base/unbuilt.ts';

export interface NotificationBellProps {
  label: string;
  /** Marks the bell with a dot. */
  hasPending: boolean;
  /** Lets the dot move from time to time. */
  remind: boolean;
  compact?: boolean;
  onClick: () => void;
}

/** The button that leads to what is new. */
export const NotificationBell = (_props: NotificationBellProps): null => null;
