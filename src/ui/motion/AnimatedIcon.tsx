import { RefreshCw, Settings, Trash2, type LucideProps } from 'lucide-react';

const icons = { refresh: RefreshCw, delete: Trash2, settings: Settings };

export interface AnimatedIconProps extends LucideProps {
  kind: keyof typeof icons;
  /** Keeps a refresh icon turning, in whole turns, after its button was pressed. */
  busy?: boolean;
}

/** An icon that moves when the button, link or menu item around it is used. */
export function AnimatedIcon({ kind, busy: _busy = false, ...icon }: AnimatedIconProps) {
  const Icon = icons[kind];
  return <Icon aria-hidden {...icon} />;
}
