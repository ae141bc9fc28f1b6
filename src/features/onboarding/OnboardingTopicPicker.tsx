/*
 * Shows topics as chips and reports each press as a complete new selection, which the parent
 * stores and passes back. When the parent rejects an attempt to continue, it raises
 * `invalidAttempt`, which marks the label as invalid until a topic is selected.
 */
import { useId } from 'react';
import type { UserOnboardingRecord } from '#features/account/user/userOnboarding.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { InterestTopic } from '#models/people/interestTopic.ts';
import { ChoiceChip } from '#ui/form/ChoiceChip.tsx';
import { OnboardingSectionLabel } from './OnboardingSectionLabel.tsx';
import { topicIcons } from './topicIcons.ts';
import { useOnboardingCopy } from './useOnboardingCopy.ts';
import { useShownOnRejection } from './useShownOnRejection.ts';

interface OnboardingTopicPickerProps {
  /** If this is empty, all topics are offered. */
  options?: UserOnboardingRecord['interest_options'];
  selected: readonly InterestTopic[];
  onChange: (selected: InterestTopic[]) => void;
  /** How many times the user tried to continue without a topic. */
  invalidAttempt?: number;
}

export function OnboardingTopicPicker({
  options = [],
  selected,
  onChange,
  invalidAttempt = 0,
}: OnboardingTopicPickerProps) {
  const { t } = useTranslation();
  const { topicsLead } = useOnboardingCopy();
  const labelId = useId();
  const group = useShownOnRejection(invalidAttempt);
  const topics = Object.keys(topicIcons) as InterestTopic[];
  // Both branches give pairs of topic and label, so the chips needn't know the source. The
  // fallback takes its order from the keys of `topicIcons`.
  const offered =
    options.length > 0
      ? options
      : topics.map((topic) => ({ topic, label: t(`onboard.topics.${topic}`) }));

  // Builds a new array and leaves `selected` untouched. A new topic goes to the end: with A and B
  // selected, pressing A leaves B, and pressing A again gives B, A.
  const toggle = (topic: InterestTopic) =>
    selected.includes(topic) ? selected.filter((each) => each !== topic) : [...selected, topic];

  // The key on the label changes with each attempt, so the alert is inserted anew. Otherwise a
  // second rejected attempt would leave the page unchanged, and screen readers would have nothing
  // to announce.
  return (
    <div ref={group} role="group" aria-labelledby={labelId} className="grid gap-3">
      <OnboardingSectionLabel
        key={invalidAttempt}
        id={labelId}
        aside={t('onboard.copy.selected', { count: selected.length })}
        invalid={invalidAttempt > 0 && selected.length === 0}
      >
        {topicsLead}
      </OnboardingSectionLabel>
      <div className="vl-choices">
        {offered.map(({ topic, label }) => (
          <ChoiceChip
            key={topic}
            icon={topicIcons[topic]}
            label={label}
            pressed={selected.includes(topic)}
            onClick={() => onChange(toggle(topic))}
          />
        ))}
      </div>
    </div>
  );
}
