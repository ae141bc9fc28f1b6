/*
 * Plays through the check of three voice samples with invented results. The chosen scenario
 * determines the slots, which are built anew on each render, and the confirmation form appears
 * only in the `confirm` scenario. The form's consent flag lives here and is cleared whenever the
 * scenario changes or the form is submitted.
 */
import { useState } from 'react';
import type { VoiceprintEnrollmentSlot } from '#features/speakers/voiceprints/enrollment/flow.ts';
import { VoiceprintEnrollmentConfirm } from '#features/speakers/voiceprints/enrollment/VoiceprintEnrollmentConfirm.tsx';
import { VoiceprintSlotProgress } from '#features/speakers/voiceprints/enrollment/VoiceprintSlotProgress.tsx';
import { DurableJobStatus } from '#schema/common/v1/job_pb.ts';
import { Button } from '#ui/base/Button.tsx';
import { Card } from '#ui/common/Card.tsx';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * The keys define the `Scenario` type and the order of the buttons; the values are the labels. A
 * new key also needs a case in `slotsIn`, or it gets the same slots as `confirm`.
 */
const scenarios = { checking: '检查中', confirm: '需要确认', expired: '样本过期' };
type Scenario = keyof typeof scenarios;
/**
 * `Object.keys` is typed as `string[]`, so the cast restores the narrower type.
 */
const scenarioNames = Object.keys(scenarios) as Scenario[];

/** Returns three voice samples for a voiceprint. The service has doubts about the second one. */
const slotsIn = (scenario: Scenario): VoiceprintEnrollmentSlot[] =>
  [1, 2, 3].map((slot) => {
    // A running check has no result yet, so these slots carry no assessment.
    if (scenario === 'checking') return { slot, status: DurableJobStatus.RUNNING };
    const isDoubtful = slot === 2;
    // In `confirm`, slots 1, 2 and 3 get `pass`, `confirm` and `pass`. In `expired`, all three get
    // `reevaluate` instead, but slot 2 keeps its reasons. The expiry time is infinite, so only the
    // action marks a sample as expired.
    const action = isDoubtful ? 'confirm' : 'pass';
    return {
      slot,
      status: DurableJobStatus.COMPLETED,
      assessment: {
        id: `demo-${slot}`,
        action: scenario === 'expired' ? 'reevaluate' : action,
        reasons: isDoubtful ? ['short_effective_speech', 'low_speech_ratio'] : [],
        duplicateFeatureIds: [],
        expiresAt: Infinity,
      },
    };
  });

/** Shows how the service assesses voice samples for a voiceprint, and how the user confirms doubtful samples. */
export function VoiceprintSampleCheckDemo() {
  const showToast = useToast();
  const [scenario, setScenario] = useState<Scenario>('confirm');
  const [isConfirmed, confirm] = useState(false);
  return (
    <div id="voiceprint-enrollment" className="scroll-mt-6">
      <Card className="max-w-xl px-4">
        <h3 lang="zh-CN" className="text-base font-semibold">
          声纹样本检查与确认
        </h3>
        <div className="flex flex-wrap gap-2" lang="zh-CN">
          {scenarioNames.map((name) => (
            <Button
              key={name}
              variant="secondary"
              size="sm"
              aria-pressed={name === scenario}
              className="aria-pressed:bg-accent-soft aria-pressed:text-accent-dark"
              onClick={() => {
                setScenario(name);
                // Otherwise, consent given earlier would still be set when the reader comes back
                // to the `confirm` scenario.
                confirm(false);
              }}
            >
              {scenarios[name]}
            </Button>
          ))}
        </div>
        <VoiceprintSlotProgress slots={slotsIn(scenario)} total={3} />
        {scenario === 'confirm' && (
          <VoiceprintEnrollmentConfirm
            enrollment={{
              isConfirmed,
              confirm,
              busy: false,
              // Saves nothing. It shows a toast and withdraws the consent, so the demo can be
              // repeated.
              async commit() {
                showToast('演示确认完成；未保存声纹', 'info');
                confirm(false);
              },
            }}
          />
        )}
      </Card>
    </div>
  );
}
