/*
 * Renders the closing summary of the onboarding from the answers that the parent passes in. The
 * component keeps no answers of its own: the tabs report the chosen voiceprint state through
 * `onVoiceReady`, and the parent passes it back as `voiceReady`. The button for starting only
 * shows a message, whereas recording a voice leaves the demo for the voiceprint page.
 */
import { useNavigate } from 'react-router';
import { OnboardingCompletionSummary } from '#features/onboarding/OnboardingCompletionSummary.tsx';
import type { OnboardingProgressProps } from '#features/onboarding/OnboardingProgress.tsx';
import { OnboardingWizardFrame } from '#features/onboarding/OnboardingWizardFrame.tsx';
import { useOnboardingCopy } from '#features/onboarding/useOnboardingCopy.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * The answers as texts ready for display. An empty string means that the question was not
 * answered.
 */
export interface OnboardingFacts {
  name: string;
  work: string;
  focus: string;
  about: string;
}

/** Sample answers, shown if the visitor has not answered any question. */
const sampleOnboardingFacts: OnboardingFacts = {
  name: '林悦',
  work: '产品 / 运营 · 互联网 / 科技',
  focus: '科技与前沿、影视与阅读',
  about: '',
};

interface CompletionDemoProps {
  facts: OnboardingFacts;
  avatar?: string;
  /**
   * Selects the tab and is also passed to the summary, so the two can't disagree.
   */
  voiceReady: boolean;
  onVoiceReady: (ready: boolean) => void;
  onBack: () => void;
  /**
   * `current` and `label` are left out because this screen sets them itself: it is the last one,
   * so `current` equals `total`.
   */
  progress: Omit<OnboardingProgressProps, 'current' | 'label'>;
}

/** Shows the last screen of the onboarding, with or without a recorded voiceprint. */
export function CompletionDemo({
  facts,
  avatar,
  voiceReady,
  onVoiceReady,
  onBack,
  progress,
}: CompletionDemoProps) {
  const { t } = useTranslation();
  const copy = useOnboardingCopy();
  const showToast = useToast();
  const navigate = useNavigate();
  // `about` doesn't count here. If it is the only answer, the sample facts replace it too.
  const hasAnswers = facts.name || facts.work || facts.focus;
  // The name is split off because the summary takes it separately. Answers and samples are never
  // mixed: if only the name is missing, the visitor is called `copy.friend`, not by the sample
  // name.
  const { name, ...shown } = hasAnswers ? facts : sampleOnboardingFacts;
  return (
    <OnboardingWizardFrame
      stepKey="complete"
      progress={{ ...progress, current: progress.total, label: t('common.done') }}
      title={copy.complete}
      previous={{ label: t('common.back'), onClick: onBack }}
      next={
        <Button size="lg" onClick={() => showToast('演示：进入首页，开始第一段记录', 'info')}>
          {copy.start}
          <ArrowRightIcon size={16} />
        </Button>
      }
    >
      <SegmentedTabs
        label={copy.stages.voice}
        value={voiceReady ? 'ready' : 'missing'}
        tabs={[
          { value: 'missing', label: '未录声纹' },
          { value: 'ready', label: '已录声纹' },
        ]}
        onChange={(chosen) => onVoiceReady(chosen === 'ready')}
      />
      <OnboardingCompletionSummary
        name={name || copy.friend}
        avatarSrc={avatar}
        facts={shown}
        voiceReady={voiceReady}
        onRecordVoice={() => navigate(appRoutes.voiceprintCreate)}
      />
    </OnboardingWizardFrame>
  );
}
