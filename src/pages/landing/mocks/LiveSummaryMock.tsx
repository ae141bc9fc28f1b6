/*
 * Plays a looped scene of a recording in three phases: lines and summary grow side by side, the
 * recording is wrapped up, and a finished document takes the place of both columns. `useMockLoop`
 * drives the phases through `view`, from which the texts, the header and the visibility are
 * derived. The only state kept here is the status of the task in the document, which the visitor
 * can change. It feeds `buildRecapDocument`, so a change shows at once.
 */
import { useState } from 'react';
import { SummaryDocumentCard } from '#summary/card/SummaryDocumentCard.tsx';
import type { SummaryTask } from '#summary/model/records.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { Connector } from './Connector.tsx';
import { liveSummarySteps } from './mockSteps.ts';
import { MockLine } from './MockLine.tsx';
import { MockStatus } from './MockStatus.tsx';
import { MockTree } from './MockTree.tsx';
import { buildRecapDocument } from './recapDocument.ts';
import { useMockLoop } from './useMockLoop.ts';

/** A recording whose summary grows while people speak, and is finished when they are. */
export function LiveSummaryMock() {
  const { t } = useTranslation();
  // Kept outside the card, because the card is mounted anew whenever the recap appears or goes,
  // and would lose it.
  const [taskStatus, setTaskStatus] = useState<SummaryTask['status']>('pending');
  const { frame, split, view, faded, count, step } = useMockLoop({
    steps: liveSummarySteps,
    fadeAt: 16.35,
    // The status is not part of `view`, so it has to be put back separately for the next round.
    onRestart: () => setTaskStatus('pending'),
    waitsForVisitor: true,
  });
  // The texts serve as React keys below, so they must differ from each other in every language.
  const lines = [
    { speaker: t('info.mock.speakerA'), tone: 1, text: t('info.mock.line1') },
    { speaker: t('info.mock.speakerB'), tone: 3, text: t('info.mock.line2') },
    { speaker: t('info.mock.speakerA'), tone: 1, text: t('info.mock.line3') },
  ];
  const sections = [
    { heading: t('info.mock.decision'), nodes: [{ text: t('info.mock.decisionText') }] },
    {
      heading: t('info.mock.action'),
      nodes: [{ text: t('info.mock.actionText'), note: t('info.mock.actionOwner') }],
    },
    {
      heading: t('info.mock.risk'),
      nodes: [{ text: t('info.mock.riskText'), note: t('info.mock.sourceLink') }],
    },
  ];
  // Recap is tested first, so it wins when `view.wrapped` is set as well.
  const phase = view.recap ? 'recap' : view.wrapped ? 'wrapped' : 'live';

  // Both columns and the recap stay mounted, and only one of them is exposed to screen readers at
  // a time. `inert` also keeps the hidden document's controls out of reach of focus and clicks.
  // Its key changes between "false" and "true", which gives the card a clean start.
  return (
    <figure ref={frame} className="vl-mock vl-card shadow-lg" data-phase={phase}>
      <header className="vl-mock__bar" data-faded={faded || undefined}>
        {view.wrapped ? (
          <>
            <CheckIcon size={15} className="text-accent" />
            {t('info.mock.summaryMeta')}
          </>
        ) : (
          <MockStatus startSeconds={3708} />
        )}
      </header>
      <div className="vl-mock__stage" data-faded={faded || undefined}>
        <div ref={split} className="vl-mock__split" aria-hidden={view.recap}>
          <div>
            <p className="vl-mock__caption">{t('info.mock.transcriptCol')}</p>
            {lines.slice(0, view.lines).map(({ speaker, tone, text }, index) => (
              <MockLine key={text} {...{ index, speaker, tone }}>
                {text}
              </MockLine>
            ))}
            <MockLine>{t(view.wrapped ? 'info.mock.doneLabel' : 'info.mock.partial')}</MockLine>
          </div>
          <div>
            <p className="vl-mock__caption">
              {t(view.wrapped ? 'info.mock.summaryColFinal' : 'info.mock.summaryCol')}
            </p>
            <MockTree title={t('info.mock.summaryTitle')} sections={sections} view={view} />
          </div>
        </div>
        <section
          className="vl-mock__recap"
          aria-label={t('info.mock.summaryColFinal')}
          aria-hidden={!view.recap}
          inert={!view.recap}
        >
          <SummaryDocumentCard
            key={String(view.recap)}
            document={buildRecapDocument(t, taskStatus)}
            animateEntrance={false}
            onTaskStatusChange={(_section, _task, status) => setTaskStatus(status)}
          />
        </section>
      </div>
      {step?.kind === 'node' && <Connector key={count} frame={frame} step={step} />}
    </figure>
  );
}
