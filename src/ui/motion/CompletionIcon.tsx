import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { iconShapes } from '#ui/icons/iconShapes.ts';
import { MorphIcon } from '#ui/morph/MorphIcon.tsx';

/** The check circle of a task. While a change is being saved, a spinner replaces the circle. */
export function CompletionIcon({
  completed,
  pending = false,
}: {
  completed: boolean;
  pending?: boolean;
}) {
  return (
    <span className="relative inline-grid size-[19px] place-items-center" aria-hidden>
      <MorphIcon
        icon={completed ? iconShapes.circleCheck : iconShapes.circle}
        size={19}
        reducedMotion="user"
        className={cn(!completed && 'text-faint', pending && 'invisible')}
      />
      {pending && (
        <span className="absolute inset-0 grid place-items-center">
          <Spinner size={15} />
        </span>
      )}
    </span>
  );
}
