/*
 * Runs the accept or discard action that the caller passes in and then replaces the buttons with a
 * note of the outcome. A click goes through `decide`, which marks the outcome as running, awaits
 * the action and records the decision only if the action succeeded. The decision is kept together
 * with the `lines` array it was made for, so it counts only while the same array is shown.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { CheckIcon, XIcon } from '#ui/icons/icons.ts';
import type { DiffLine } from './diffLines.ts';

const outcomeIcons = { accepted: CheckIcon, discarded: XIcon };
type Outcome = keyof typeof outcomeIcons;

interface DiffDecisionProps {
  lines: DiffLine[];
  onAccept?: () => Promise<void>;
  onDiscard?: () => Promise<void>;
}

/** Lets the user accept or discard the changes once. */
export function DiffDecision({ lines, onAccept, onDiscard }: DiffDecisionProps) {
  const { t } = useTranslation();
  const [running, setRunning] = useState<Outcome>();
  // Compared by identity, not content: a new `lines` array brings the buttons back even if its
  // lines read the same.
  const [decision, setDecision] = useState<{ lines: DiffLine[]; outcome: Outcome }>();

  async function decide(outcome: Outcome, action: () => Promise<void>) {
    setRunning(outcome);
    try {
      await action();
      // Reached only if the action resolved. `lines` is the array from the render of the click, so
      // changes that arrived while the action ran are not marked as decided.
      setDecision({ lines, outcome });
    } catch {
      // The action itself shows its error. The buttons stay, so that the user can try again.
    } finally {
      // Runs after success and failure alike; otherwise both buttons would stay disabled after an
      // error.
      setRunning(undefined);
    }
  }

  // If the changes are different now, the user has to decide again.
  const outcome = decision?.lines === lines ? decision.outcome : undefined;
  const OutcomeIcon = outcome && outcomeIcons[outcome];
  return (
    <div className="flex flex-wrap justify-end gap-2 border-t border-line p-3">
      {OutcomeIcon && (
        <output className="flex h-8 items-center gap-1.5 text-sm text-muted">
          <OutcomeIcon size={15} />
          {t(`ui2.threadView.review.diff.${outcome}`)}
        </output>
      )}
      {!outcome && onDiscard && (
        <Button
          variant="secondary"
          size="sm"
          loading={running === 'discarded'}
          disabled={running !== undefined}
          onClick={() => decide('discarded', onDiscard)}
        >
          {t('ui2.threadView.review.diff.discard')}
        </Button>
      )}
      {!outcome && onAccept && (
        <Button
          size="sm"
          loading={running === 'accepted'}
          disabled={running !== undefined}
          onClick={() => decide('accepted', onAccept)}
        >
          {t('ui2.threadView.review.diff.accept')}
        </Button>
      )}
    </div>
  );
}
