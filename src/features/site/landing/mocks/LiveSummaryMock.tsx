import { untilIdle } from '#base/whenIdle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { MockFrame } from './MockFrame.tsx';
import { MockLine } from './MockLine.tsx';
import { liveSummarySteps } from './mockSteps.ts';
import { buildRecapDocument } from './recapDocument.ts';
import { useMockLoop } from './useMockLoop.ts';

/** The card appears only at the end of the scene, so load its large code when the browser is idle. */
const SampleSummaryCard = lazyPart('sample-summary-card', async () => {
  await untilIdle();
  return (await import('#features/summary/card/SampleSummaryCard.tsx')).SampleSummaryCard;
});

/** Shows a sample recording. Its summary grows while people speak, and is complete at the end. */
export function LiveSummaryMock() {
  const { t } = useTranslation();
  const loop = useMockLoop({ steps: liveSummarySteps, fadeAt: 16.35 });
  const { lines, wrapped, recap } = loop.view;
  const anna = { speaker: t('info.mock.speakerA'), tone: 1 };
  const ben = { speaker: t('info.mock.speakerB'), tone: 3 };
  const said = [
    { ...anna, text: t('info.mock.line1') },
    { ...ben, text: t('info.mock.line2') },
    { ...anna, text: t('info.mock.line3') },
  ] as const;

  return (
    <MockFrame
      loop={loop}
      startSeconds={3708}
      transcript={
        <>
          {said.slice(0, lines).map(({ speaker, tone, text }, index) => (
            <MockLine key={text} index={index} speaker={speaker} tone={tone}>
              {text}
            </MockLine>
          ))}
          <MockLine>{t(wrapped ? 'info.mock.doneLabel' : 'info.mock.partial')}</MockLine>
        </>
      }
      title={t('info.mock.summaryTitle')}
      sections={[
        { heading: t('info.mock.decision'), nodes: [{ text: t('info.mock.decisionText') }] },
        {
          heading: t('info.mock.action'),
          nodes: [{ text: t('info.mock.actionText'), note: t('info.mock.actionOwner') }],
        },
        {
          heading: t('info.mock.risk'),
          nodes: [{ text: t('info.mock.riskText'), note: t('info.mock.sourceLink') }],
        },
      ]}
    >
      <section
        className="vl-mock__recap"
        aria-label={t('info.mock.summaryColFinal')}
        aria-hidden={!recap}
        inert={!recap}
      >
        {/* Remount the card each time the scene repeats, because the visitor may have marked its tasks as completed. */}
        <SampleSummaryCard key={String(recap)} document={buildRecapDocument(t, said)} />
      </section>
    </MockFrame>
  );
}
