import { useEffect, useEffectEvent, useRef } from 'react';
import type { LucideProps } from 'lucide-react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { RefreshCw, Settings, Trash2 } from '#ui/icons/icons.ts';
import { moveWithHost, type AnimatedIconKind } from './iconMotion.ts';

const icons = { refresh: RefreshCw, delete: Trash2, settings: Settings };

export interface AnimatedIconProps extends Omit<LucideProps, 'ref'> {
  kind: AnimatedIconKind;
  /** Keeps a refresh icon turning after its button was pressed. The last turn is always completed. */
  busy?: boolean;
}

/** An icon that is animated when the user presses the button, link or menu item around it. */
export function AnimatedIcon({ kind, busy = false, ...icon }: AnimatedIconProps) {
  const drawing = useRef<SVGSVGElement>(null);
  const still = useReducedMotion();
  const isBusy = useEffectEvent(() => busy);
  useEffect(() => {
    if (!still && drawing.current) return moveWithHost(drawing.current, kind, () => isBusy());
    return undefined;
  }, [kind, still]);
  const Icon = icons[kind];
  return <Icon ref={drawing} aria-hidden {...icon} />;
}
