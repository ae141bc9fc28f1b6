/*
 * Renders the button for a toast's action and disables it while `run` is in progress. `action`
 * supplies only the label and icon here: the click calls `run`, which is expected to call
 * `action.onClick` itself.
 */
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import type { ToastAction } from './useToast.ts';

interface ToastActionButtonProps {
  action: ToastAction;
  run: () => Promise<void>;
}

/** Runs the action of a toast, once at a time. */
export function ToastActionButton({ action, run }: ToastActionButtonProps) {
  const [running, runAlone] = useOneAtATime();
  return (
    <button
      type="button"
      className="vl-toast__action"
      aria-label={action.label}
      title={action.label}
      disabled={running}
      onClick={() => runAlone(run)}
    >
      {action.icon ?? <ArrowRightIcon size={16} />}
      {action.label}
    </button>
  );
}
