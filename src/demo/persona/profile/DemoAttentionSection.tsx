import { useState } from 'react';
import { AttentionFocusCard } from '#features/profilePage/attention/AttentionFocusCard.tsx';
import type { ColdStartPersona } from '../coldStart/persona.ts';
import { demoAttentionTopics, demoPresetTopics } from './attentionData.ts';
import { ColdAttention } from './ColdAttention.tsx';
import { SkippedAttentionPreview } from './SkippedAttentionPreview.tsx';

/** With all data, right after the questions, or without a persona. */
export type ProfileDemoMode = 'ready' | 'cold' | 'skipped';

interface DemoAttentionSectionProps {
  mode: ProfileDemoMode;
  persona?: ColdStartPersona;
}

/** What is on somebody's mind, as far as it is known. */
export function DemoAttentionSection({ mode, persona }: DemoAttentionSectionProps) {
  const [topic, setTopic] = useState<string>('technology_frontier');
  if (mode === 'skipped' || !persona) return <SkippedAttentionPreview />;
  if (mode === 'cold') return <ColdAttention persona={persona} />;
  return (
    <div className="vl-card p-4">
      <AttentionFocusCard
        topics={demoAttentionTopics}
        presetTopics={demoPresetTopics}
        selectedTopic={topic}
        onSelectTopic={setTopic}
      />
    </div>
  );
}
