/*
 * Plays the conference scene by giving `MockFrame` a transcript and a summary in two sections.
 * `useMockLoop` walks through `conferenceSteps`, and its view says how many transcript lines are
 * finished; `MockFrame` uses the same view to grow the summary. The transcript keeps the languages
 * of the speakers, while the summary is looked up by the language of the page.
 */
import { languageLabel } from '#i18n/languageLabel.ts';
import { useTranslation } from '#i18n/texts.ts';
import { conferenceLines, conferenceSummaryContent } from './conferenceContent.ts';
import { MockFrame } from './MockFrame.tsx';
import { MockLine } from './MockLine.tsx';
import { conferenceSteps } from './mockSteps.ts';
import { useMockLoop } from './useMockLoop.ts';

/** Shows which language a speaker uses. */
function LanguageBadge({ code }: { code: string }) {
  const { t } = useTranslation();
  const language = languageLabel(code);
  return (
    <span
      className="rounded-full bg-surface px-1.5 text-muted capitalize"
      data-tooltip={t('info.conferenceDemo.detected', { language })}
    >
      {language}
    </span>
  );
}

/** Shows a sample conference: four people speak four languages, and the summary is in the visitor's language. */
export function ConferenceMock() {
  const { t, language } = useTranslation();
  // The last step is at 9.45, so the finished scene stays for 13.45 − 9.45 = 4 seconds before it
  // fades.
  const loop = useMockLoop({ steps: conferenceSteps, fadeAt: 13.45 });
  // The number of finished lines is also the index of the next speaker: after two lines,
  // `conferenceLines[2]` speaks. After all four there is no such entry, so the partial line has no
  // name.
  const { lines } = loop.view;
  const { title, headings, points } = conferenceSummaryContent[language];
  // The first two points go under the first heading and the rest under the second, because the
  // node steps count from 0 within each section.
  const nodes = points.map((text) => ({ text }));

  return (
    <MockFrame
      loop={loop}
      startSeconds={1450}
      transcript={
        <>
          {conferenceLines.slice(0, lines).map(({ speaker, code, text }, index) => (
            <MockLine
              key={code}
              index={index}
              speaker={speaker}
              tone={index + 1}
              lang={code}
              badge={<LanguageBadge code={code} />}
            >
              {text}
            </MockLine>
          ))}
          <MockLine speaker={conferenceLines[lines]?.speaker} tone={lines + 1}>
            {t('info.mock.partial')}
          </MockLine>
        </>
      }
      title={title}
      sections={[
        { heading: headings[0], nodes: nodes.slice(0, 2) },
        { heading: headings[1], nodes: nodes.slice(2) },
      ]}
    />
  );
}
