/*
 * Draws the first page of the questionnaire from its props alone and holds no state. The upper
 * half is a locked preview, whose text is hidden from screen readers, beside the given `wheel`;
 * the lower half shows the progress and an ordered list of two tasks. `done` drives that half:
 * with 1, the counter reads 1/2, the bar gets 50 percent, the first task is ticked and disabled,
 * and the second is marked as the current step. Both tasks and the large button call the same
 * `onContinue`, so the caller decides which step opens.
 */
import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { BrandWord } from '#ui/brand/BrandWord.tsx';
import { CheckIcon, ChevronRightIcon, LockIcon } from '#ui/icons/icons.ts';
import { ProgressBar } from '#ui/status/ProgressBar.tsx';
import './coldStart.css';

interface ColdStartEntryCardProps {
  texts: {
    preview: string;
    lock: string;
    hey: string;
    youAre: string;
    start: string;
    /** The product's name follows this text. */
    title: string;
    progress: string;
    /**
     * In the order in which they are completed, because the position of a task is compared with
     * `done`. The texts are also the React keys, so the two must differ.
     */
    tasks: readonly [string, string];
    /**
     * Stands at a completed task in the place where an open one shows `go` and an arrow.
     */
    done: string;
    go: string;
    action: string;
    later: string;
  };
  /** The number of completed tasks. */
  done: 0 | 1;
  /**
   * Rendered outside the part with `aria-hidden`, so whatever it exposes to screen readers is read
   * out.
   */
  wheel: ReactNode;
  /**
   * Isn't told which button was pressed. With `done` 0, the second task can be pressed as well.
   */
  onContinue: () => void;
  /**
   * Without it, the button with the text `later` is left out.
   */
  onLater?: () => void;
}

/** Shows a preview of the persona, and the two tasks that the user completes to get it. */
export const ColdStartEntryCard = ({
  texts,
  done,
  wheel,
  onContinue,
  onLater,
}: ColdStartEntryCardProps) => (
  <section className="vl-cold-entry">
    <div className="vl-cold-entry__preview">
      <div aria-hidden>
        <p className="vl-cold-eyebrow">
          {texts.preview}
          <span>
            <LockIcon size={12} />
            {texts.lock}
          </span>
        </p>
        <p>{texts.hey}</p>
        <p className="vl-cold-entry__blank">
          {texts.youAre} <b>?</b>
        </p>
        <p className="vl-cold-entry__tags">
          {[54, 72, 48, 62].map((width) => (
            <span key={width} style={{ width }} />
          ))}
        </p>
        <p className="vl-cold-entry__start">
          {texts.start}
          <span />
          <span />
        </p>
      </div>
      {wheel}
    </div>
    <div className="vl-cold-entry__tasks">
      <h2>
        {texts.title} <BrandWord />
      </h2>
      <p className="vl-cold-entry__progress">
        {texts.progress}
        <span>{done}/2</span>
      </p>
      <ProgressBar percent={done * 50} label={texts.progress} />
      <ol>
        {texts.tasks.map((task, at) => (
          <li key={task}>
            <button
              type="button"
              disabled={at < done}
              aria-current={at === done ? 'step' : undefined}
              onClick={onContinue}
            >
              <span className="grid size-7 flex-none place-items-center rounded-full bg-accent-soft font-semibold text-accent-dark">
                {at < done ? <CheckIcon size={16} /> : at + 1}
              </span>
              <b>{task}</b>
              {at < done ? (
                <span>{texts.done}</span>
              ) : (
                <span>
                  {texts.go}
                  <ChevronRightIcon size={14} />
                </span>
              )}
            </button>
          </li>
        ))}
      </ol>
      <Button size="lg" onClick={onContinue}>
        {texts.action}
      </Button>
      {onLater && (
        <Button variant="ghost" onClick={onLater}>
          {texts.later}
        </Button>
      )}
    </div>
  </section>
);
