/*
 * Renders the given facts, followed by the steps that lead from a recording to its summary.
 * `voiceReady` steers the lower section: it adds the recognition step and replaces the offer to
 * record a voice with a confirmation. The component keeps no state of its own, so a change of the
 * props is enough to update it.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  ArrowRightIcon,
  AudioLinesIcon,
  BriefcaseIcon,
  CheckIcon,
  FileTextIcon,
  HeartIcon,
  MicIcon,
  PersonIcon,
} from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import './completionSummary.css';

interface OnboardingCompletionSummaryProps {
  name: string;
  avatarSrc?: string;
  /** The user's answers. Empty answers are not shown. */
  facts: { work: string; focus: string; about: string };
  /** Whether the user has a voiceprint. */
  voiceReady: boolean;
  /** Undefined if another page opens after the onboarding. */
  onRecordVoice?: () => void;
}

/** Shows the user's answers, and how the application works. */
export function OnboardingCompletionSummary({
  name,
  avatarSrc,
  facts,
  voiceReady,
  onRecordVoice,
}: OnboardingCompletionSummaryProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  // An empty text is falsy, so its row is dropped here. A user who gave only an occupation sees
  // one row, and without any answer the whole `dl` is left out instead of remaining as an empty,
  // labelled list.
  const answers = [
    { Icon: BriefcaseIcon, label: copy.factWork, value: facts.work },
    { Icon: HeartIcon, label: copy.factFocus, value: facts.focus },
    { Icon: PersonIcon, label: copy.about, value: facts.about },
  ].filter(({ value }) => value);
  const { record, recognize, summary } = copy.flowSteps;
  // Without a voiceprint there are two steps, record and summary. With one, recognition comes
  // between them, which makes three.
  const flow = [
    { Icon: MicIcon, label: record },
    ...(voiceReady ? [{ Icon: AudioLinesIcon, label: recognize }] : []),
    { Icon: FileTextIcon, label: summary },
  ];

  // The key on the `ol` mounts the list anew when `voiceReady` changes, for example when the
  // voiceprints finish loading after the first render. Labels serve as keys of the rows and steps,
  // so they must differ within each list. Without a voiceprint and without `onRecordVoice`, the
  // section's header shows only its title.
  return (
    <div className="vl-onboarding-summary">
      <header>
        <span className="relative">
          <Avatar name={name} src={avatarSrc} size={72} />
          <span className="vl-onboarding-summary__pip">
            <CheckIcon size={14} strokeWidth={3} />
          </span>
        </span>
        <h2>{t('onboard.copy.greeting', { name })}</h2>
      </header>
      {answers.length > 0 && (
        <dl aria-label={copy.factsLabel}>
          {answers.map(({ Icon, label, value }) => (
            <div key={label}>
              <dt>
                <Icon size={16} />
                {label}
              </dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
      <section data-state={voiceReady ? 'ready' : 'missing'}>
        <header>
          <h3>{copy.flowTitle}</h3>
          {voiceReady ? (
            <output>
              <CheckIcon size={14} />
              {copy.voiceSaved}
            </output>
          ) : (
            onRecordVoice && (
              <Button variant="link" className="text-start" onClick={onRecordVoice}>
                {copy.recordVoice}
              </Button>
            )
          )}
        </header>
        <ol key={String(voiceReady)}>
          {flow.map(({ Icon, label }) => (
            <li key={label}>
              <span className="vl-onboarding-summary__step">
                <Icon size={18} />
                {label}
              </span>
              <ArrowRightIcon size={16} className="vl-onboarding-summary__arrow" />
            </li>
          ))}
        </ol>
      </section>
    </div>
  );
}
