import type { LucideProps } from 'lucide-react';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { type IconComponent, RefreshCw } from '#ui/icons/icons.ts';
import { moveWithHost, type AnimatedIconKind } from './iconMotion.ts';

export interface AnimatedIconProps extends Omit<LucideProps, 'ref'> {
  kind: AnimatedIconKind;
  /** The default is the refresh icon. The others are passed, so that the first page doesn't load them. */
  icon?: IconComponent;
  /** Keeps a refresh icon turning after its button was pressed. The last turn is always completed. */
  busy?: boolean;
}

/** An icon that is animated when the user presses the button, link or menu item around it. */
export function AnimatedIcon({
  kind,
  icon: Icon = RefreshCw,
  busy = false,
  ...attributes
}: AnimatedIconProps) {
  const drawing = useRef<SVGSVGElement>(null);
  const still = useReducedMotion();
  const isBusy = useEffectEvent(() => busy);
  useEffect(() => {
    if (!still && drawing.current) return moveWithHost(drawing.current, kind, () => isBusy());
    return undefined;
  }, [kind, still]);
  return <Icon ref={drawing} aria-hidden {...attributes} />;
}
