/*
 * Plays a looped scene in which a transcript fills up on the left and a summary on the right.
 * `useMockLoop` owns the timing: its `view` says how much is visible, and everything here is
 * derived from that on each render, without state of its own. The summary comes in the language of
 * the interface, while each transcript line keeps its own language. When the current step is a
 * node, a connector is drawn over the frame.
 */
import { translationLanguageLabel } from '#conference/translationLanguageLabel.ts';
import { useTranslation } from '#ui/i18n/texts.ts';
import { conferenceLines, conferenceSummaryContent } from './conferenceContent.ts';
import { Connector } from './Connector.tsx';
import { conferenceSteps } from './mockSteps.ts';
import { MockLine } from './MockLine.tsx';
import { MockStatus } from './MockStatus.tsx';
import { MockTree } from './MockTree.tsx';
import { useMockLoop } from './useMockLoop.ts';

/** Four people in four languages, and a summary in the visitor's own. */
export function ConferenceMock() {
  const { t, language } = useTranslation();
  const { frame, split, view, faded, count, step } = useMockLoop({
    steps: conferenceSteps,
    fadeAt: 13.45,
  });
  const { title, headings, points } = conferenceSummaryContent[language];
  const nodes = points.map((text) => ({ text }));
  // The first two points go under the first heading and the rest under the second, so the order of
  // `points` matters: five points split into two and three.
  const sections = [
    { heading: headings[0], nodes: nodes.slice(0, 2) },
    { heading: headings[1], nodes: nodes.slice(2) },
  ];
  // The line after the visible ones, whose speaker labels the partial line. It is undefined once
  // all lines are shown.
  const next = conferenceLines[view.lines];

  // With two lines visible, their tones are 1 and 2 and the partial line has 3, the tone its text
  // gets on arrival. The lines are keyed by language code, so no two may share one. `count` as key
  // mounts a fresh connector.
  return (
    <figure ref={frame} className="vl-mock vl-card shadow-lg">
      <header className="vl-mock__bar">
        <MockStatus startSeconds={1450} />
      </header>
      <div className="vl-mock__stage" data-faded={faded || undefined}>
        <div ref={split} className="vl-mock__split">
          <div>
            <p className="vl-mock__caption">{t('info.mock.transcriptCol')}</p>
            {conferenceLines.slice(0, view.lines).map(({ speaker, code, text }, index) => {
              const label = translationLanguageLabel(code);
              return (
                <MockLine
                  key={code}
                  index={index}
                  speaker={speaker}
                  tone={index + 1}
                  lang={code}
                  badge={
                    <span
                      className="rounded-full bg-surface px-1.5 text-muted"
                      title={t('info.conferenceDemo.detected', { language: label })}
                    >
                      {label}
                    </span>
                  }
                >
                  {text}
                </MockLine>
              );
            })}
            <MockLine speaker={next?.speaker} tone={view.lines + 1}>
              {t('info.mock.partial')}
            </MockLine>
          </div>
          <div lang={language}>
            <p className="vl-mock__caption">{t('info.mock.summaryCol')}</p>
            <MockTree title={title} sections={sections} view={view} />
          </div>
        </div>
      </div>
      {step?.kind === 'node' && <Connector key={count} frame={frame} step={step} />}
    </figure>
  );
}
