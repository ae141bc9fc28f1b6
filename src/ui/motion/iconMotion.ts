/**
 * Plays a short movement on an icon when its host, the closest button, link or menu item, gets an
 * event. Refresh turns repeat while `isBusy` returns true, and the other kinds start afresh each
 * time. Both paths keep their animations in `running`, which the returned function cancels after
 * it has removed the listeners.
 */
export type AnimatedIconKind = 'refresh' | 'delete' | 'settings';

const turn = [{ transform: 'rotate(0deg)' }, { transform: 'rotate(360deg)' }];

const lidPivot = { transformOrigin: '12px 6px' };
const lidLift = [
  { transform: 'translateY(0) rotate(0deg)', ...lidPivot },
  { transform: 'translateY(-2px) rotate(-12deg)', offset: 0.4, ...lidPivot },
  { transform: 'translateY(0) rotate(0deg)', ...lidPivot },
];

/**
 * Animates the icon when the user presses the button, link or menu item around it. Returns a function that stops this.
 */
export function moveWithHost(
  icon: SVGElement,
  kind: AnimatedIconKind,
  isBusy: () => boolean,
): () => void {
  const host = icon.closest('button, a, [role="menuitem"]');
  let running: Animation[] = [];

  function spin() {
    if (running.length > 0) return;
    const animation = icon.animate(turn, 450);
    running = [animation];
    animation.onfinish = () => {
      running = [];
      // Asked only after a whole turn: work that ends after 600 ms stops the icon at 900 ms.
      if (isBusy()) spin();
    };
  }

  function move() {
    if (host?.matches(':disabled, [aria-disabled="true"]')) return;
    if (kind === 'refresh') return spin();
    stop();
    if (kind === 'delete') {
      // The fourth and fifth paths move as the lid, so the order of the icon's paths matters.
      const lid = [...icon.querySelectorAll('path')].slice(3, 5);
      running = lid.map((part) => part.animate(lidLift, { duration: 320, easing: 'ease-out' }));
    } else {
      running = [icon.animate(turn, { duration: 450, easing: 'ease-out' })];
    }
  }

  function stop() {
    // Cancelling doesn't call `onfinish`, so a busy icon doesn't start another turn.
    for (const animation of running) animation.cancel();
    running = [];
  }

  const events = kind === 'delete' ? ['click', 'pointerenter', 'focus'] : ['click'];
  for (const event of events) host?.addEventListener(event, move);
  return () => {
    for (const event of events) host?.removeEventListener(event, move);
    stop();
  };
}
