/*
 * Renders the demo section for feedback: notices, errors, toasts, tooltips, a popover and
 * diagnostics. Notices and errors are fixed specimens, while the toast buttons call the toast
 * hooks when pressed. demoRetry stands in for real work in two places: as the retry handler of the
 * error notices and as the task behind the loading toast.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import { AlertIcon, InfoIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { DemoSection } from './DemoSection.tsx';
import { VoiceprintSampleCheckDemo } from './inputs/VoiceprintSampleCheckDemo.tsx';
import { LayersDemo } from './LayersDemo.tsx';
import { RecordingSpecimens } from './RecordingSpecimens.tsx';
import { Example, Specimens } from './Specimens.tsx';
import { demoRetry } from './states/demoRetry.ts';

/**
 * Needs an entry with the id 'feedback' in demoSections for its heading.
 */
export function FeedbackSection() {
  const { t } = useTranslation();
  // Returns a function that shows a toast. A call to it gives back a dismiss function, which the
  // loading example below keeps and the persistent example ignores.
  const showToast = useToast();
  // Takes the error itself plus a fallback text, unlike showToast, which takes the finished
  // message and a kind.
  const reportFailure = useErrorToast();
  // The error notices differ in one prop at a time: the first has no onRetry, the second adds it,
  // and the third keeps it but changes the message. The two tooltip buttons contrast a short text
  // with key hints and a longer text without them. In the popover, asChild lets the Button itself
  // act as the trigger or close control, so no button ends up nested in another; each of these
  // wrappers therefore needs exactly one child element.
  return (
    <DemoSection id="feedback">
      <Specimens name="Notice" column="20rem">
        <Example>
          <Notice icon={<InfoIcon size={16} />}>{t('ui2.sectionHint')}</Notice>
        </Example>
        <Example>
          <Notice
            tone="accent"
            icon={<SparklesIcon size={16} />}
            action={<Button size="sm">{t('common.view')}</Button>}
          >
            {t('ui2.sectionHint')}
          </Notice>
        </Example>
        <Example>
          <Notice tone="warn" icon={<AlertIcon size={16} />}>
            {t('errors.systemAudioSilent')}
          </Notice>
        </Example>
      </Specimens>
      <Specimens name="ErrorNotice" column="20rem">
        <Example>
          <ErrorNotice message={t('common.loadFailed')} />
        </Example>
        <Example>
          <ErrorNotice message={t('common.loadFailed')} onRetry={demoRetry} />
        </Example>
        <Example>
          <ErrorNotice message={t('errors.api.upstream')} onRetry={demoRetry} />
        </Example>
      </Specimens>
      <Specimens name="useToast, useErrorToast">
        <Button
          variant="secondary"
          onClick={() => {
            // The toast must appear before the work starts, because its dismiss function is what
            // the promise calls afterwards.
            const dismiss = showToast(t('common.loading'), 'loading');
            // Dismisses the toast as soon as the promise resolves. The void operator marks that
            // the click handler deliberately does not wait for it.
            void demoRetry().then(dismiss);
          }}
        >
          loading
        </Button>
        <Button
          variant="secondary"
          onClick={() => showToast(t('errors.systemAudioSilent'), 'warning', { persistent: true })}
        >
          persistent
        </Button>
        <Button
          variant="secondary"
          onClick={() => reportFailure(new Error('demo'), { fallback: t('common.saveFailed') })}
        >
          useErrorToast
        </Button>
      </Specimens>
      <Specimens name="Tooltip, Popover">
        <Button variant="secondary" tooltip={t('common.save')} data-tooltip-keys="⌘S">
          Tooltip
        </Button>
        <Button variant="secondary" tooltip={t('errors.systemAudioSilent')}>
          Tooltip …
        </Button>
        <Popover.Root>
          <Popover.Trigger asChild>
            <Button variant="secondary">Popover</Button>
          </Popover.Trigger>
          <Popover.Content className="grid w-72 gap-3" aria-label={t('ui2.displayMode')}>
            {t('ui2.sectionHint')}
            <Popover.Close asChild>
              <Button size="sm" variant="secondary">
                {t('common.close')}
              </Button>
            </Popover.Close>
          </Popover.Content>
        </Popover.Root>
      </Specimens>
      <Specimens name="TraceIdChip, DiagnosticsCopyButton">
        <TraceIdChip traceId="demo-7f3a9c21" />
        <DiagnosticsCopyButton text="demo" />
      </Specimens>
      <RecordingSpecimens />
      <VoiceprintSampleCheckDemo />
      <LayersDemo />
    </DemoSection>
  );
}
