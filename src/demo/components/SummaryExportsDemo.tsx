/*
 * Renders a sample summary and one button for each entry of `summaryExports`. A click passes the
 * DOM element around the card to the chosen export, and a failure ends in an error toast.
 */
import { useRef } from 'react';
import { SampleSummaryCard } from '#features/summary/card/SampleSummaryCard.tsx';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { sampleSummary } from './sampleSummary.ts';
import { summaryExports } from './summaryExports.ts';

/** A summary with every file that the client itself makes of one. */
export function SummaryExportsDemo() {
  const { t } = useTranslation();
  // Null until the card is mounted. The buttons read it inside the click handler, when the element
  // exists, which is what the non-null assertion relies on.
  const card = useRef<HTMLDivElement>(null);
  const report = useErrorToast();
  // One `busy` flag disables all the buttons together, so two exports can't be started side by
  // side.
  const [busy, run] = useOneAtATime();
  return (
    <div className="grid w-full min-w-0 grid-cols-1 gap-4">
      <div className="flex flex-wrap gap-2">
        {Object.entries(summaryExports).map(([name, save]) => (
          <Button
            key={name}
            variant="secondary"
            size="sm"
            disabled={busy}
            onClick={() =>
              run(() =>
                save(card.current!).catch((failure: unknown) =>
                  report(failure, { fallback: t('detail.exportFailed') }),
                ),
              )
            }
          >
            {name}
          </Button>
        ))}
      </div>
      <div ref={card}>
        <SampleSummaryCard document={sampleSummary} />
      </div>
    </div>
  );
}
