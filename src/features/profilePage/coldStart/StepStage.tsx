import * as Dialog from 'radix-ui/dialog';
import type { ReactNode } from 'react';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { keepOwnEscape } from '#ui/sheet/keepOwnEscape.ts';

interface StepStageProps {
  name: string;
  onBack: () => void;
  children: ReactNode;
}

/** Focuses the dialog instead of its back button, so that a screen reader begins with the name of the step. */
function focusStage(event: Event): void {
  event.preventDefault();
  (event.currentTarget as HTMLElement).focus();
}

/** Shows a step inside the page, or on the whole screen of a phone. */
export function StepStage({ name, onBack, children }: StepStageProps) {
  if (useTabletOrWider()) return <div className="vl-cold-stage">{children}</div>;
  return (
    <Dialog.Root open onOpenChange={onBack}>
      <Dialog.Portal>
        <Dialog.Content
          className="vl-cold-stage vl-cold-stage--full"
          aria-label={name}
          aria-describedby={undefined}
          onOpenAutoFocus={focusStage}
          onEscapeKeyDown={keepOwnEscape}
          onInteractOutside={(event) => event.preventDefault()}
        >
          <Dialog.Title className="sr-only">{name}</Dialog.Title>
          {children}
        </Dialog.Content>
      </Dialog.Portal>
    </Dialog.Root>
  );
}
