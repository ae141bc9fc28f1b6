/*
 * Lays out the frame that both steps share: a header with the back button and two dots, the
 * titles, the content, a legal note and a footer with the action. It keeps no state. Only the
 * content is wrapped in `StillWhileSaving`, so the caller has to block its `action` itself while
 * an answer is being saved.
 */
import type { ReactNode } from 'react';
import { Button } from '#ui/base/Button.tsx';
import { ArrowLeftIcon } from '#ui/icons/icons.ts';
import { StillWhileSaving } from '#ui/saving/StillWhileSaving.tsx';
import './coldStart.css';

interface ColdStartStepPageProps {
  /**
   * Also sets the dots: the first is on in either step, the second only for 2.
   */
  index: 1 | 2;
  eyebrow: string;
  title: string;
  /**
   * Sits in a polite live region, so screen readers announce a change such as a new number of
   * chosen goals.
   */
  meta?: string;
  /** A text for screen readers, such as "Step 1 of 2". */
  stepOf: string;
  back: string;
  legal: string;
  saving?: boolean;
  onBack: () => void;
  action: ReactNode;
  children: ReactNode;
}

/** Shows one of the two steps of the questionnaire. */
export const ColdStartStepPage = ({
  index,
  eyebrow,
  title,
  meta,
  stepOf,
  back,
  legal,
  saving = false,
  onBack,
  action,
  children,
}: ColdStartStepPageProps) => (
  <section className="vl-cold-step">
    <header>
      <Button variant="ghost" size="sm" onClick={onBack}>
        <ArrowLeftIcon size={16} />
        {back}
      </Button>
      <p className="vl-cold-step__dots">
        <span className="sr-only">{stepOf}</span>
        <span aria-hidden data-on />
        <span aria-hidden data-on={index === 2 || undefined} />
        <b aria-hidden>{index}/2</b>
      </p>
    </header>
    <div className="vl-cold-step__title">
      <p>{eyebrow}</p>
      <h2>{title}</h2>
      {meta && <p aria-live="polite">{meta}</p>}
    </div>
    <StillWhileSaving saving={saving}>{children}</StillWhileSaving>
    <p className="vl-cold-step__legal">{legal}</p>
    <footer>{action}</footer>
  </section>
);
