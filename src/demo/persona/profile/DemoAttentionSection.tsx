/*
 * Chooses between three views of the user's interests, depending on the mode and on whether there
 * is a persona. A full profile gets the focus card with sample topics, a cold one gets rows built
 * from the goal labels, and a skipped one gets a preview built from the topics chosen at signup.
 * The last two share the same two-card layout. Each view that allows a selection holds it in its
 * own component, so switching to another view and back starts from the default again, except for
 * the topic of the full view.
 */
import { useId, useState } from 'react';
import { AttentionBubbleCloud } from '#features/profilePage/attention/AttentionBubbleCloud.tsx';
import { AttentionFocusCard } from '#features/profilePage/attention/AttentionFocusCard.tsx';
import { AttentionRows } from '#features/profilePage/attention/AttentionRows.tsx';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import { sampleSignup, useDemoSignupStore } from '../../onboarding/signupStore.ts';
import type { ColdStartPersona } from '../coldStart/persona.ts';
import { AttentionCards } from './AttentionCards.tsx';
import { demoAttentionTopics, demoPresetTopics } from './attentionData.ts';
import { coldKeywords, previewAttentionAxes } from './attentionPreview.ts';
import '#features/profilePage/attention/attention.css';

/**
 * Serves as a silent filler for missing rows and words. The width doubles as the React key at both
 * places of use, so no list may repeat a width.
 */
const Placeholder = ({ width }: { width: number }) => (
  <span className="block h-6 rounded-full bg-surface" style={{ width }} aria-hidden />
);

/** Shows the interests of a user without recordings, based on the answers to the persona questions. */
function ColdAttention({ persona }: { persona: ColdStartPersona }) {
  const { goalLabels } = persona;
  const keywords = coldKeywords(persona);
  // Decides the chip, the rows and the hint together, so that an estimate is announced only if
  // there are goals to show. The keywords are checked separately, because they can be empty on
  // their own.
  const hasGoals = goalLabels.length > 0;
  return (
    <AttentionCards
      icon={NotebookPenIcon}
      title="近期关注"
      chip={hasGoals ? '初始估计' : undefined}
      cloudTitle="关键词"
      topics={
        <>
          {hasGoals ? (
            <ul className="vl-attention-rows">
              {goalLabels.map((label, index) => (
                <li key={index}>
                  <div>
                    <span className="vl-attention-rows__name">{label}</span>
                    <span className="vl-attention-rows__share">—</span>
                    <span className="vl-attention-rows__bar" />
                  </div>
                </li>
              ))}
            </ul>
          ) : (
            <>
              <p className="text-sm text-muted">还没有可以展示的话题</p>
              {[180, 140, 160].map((width) => (
                <Placeholder key={width} width={width} />
              ))}
            </>
          )}
          <p className="text-xs text-muted">
            {hasGoals
              ? '聊到这些话题后，占比和趋势会自动长出来'
              : '聊过几句之后，这里会出现你的关注话题'}
          </p>
        </>
      }
    >
      <ul className="vl-attention-chips">
        {keywords.map((word) => (
          <li key={word}>{word}</li>
        ))}
      </ul>
      {keywords.length === 0 && (
        <div className="flex flex-wrap gap-2">
          {[72, 54, 88, 60].map((width) => (
            <Placeholder key={width} width={width} />
          ))}
        </div>
      )}
    </AttentionCards>
  );
}

/** Shows the topics that the visitor has chosen, with sample keywords. */
function SkippedAttentionPreview() {
  // Links the rows to the keyword card: the same id is set on that card and passed to the rows. It
  // is generated, so two sections on one page do not collide.
  const cloudId = useId();
  // Falls back to the sample only when no signup is stored. A stored signup with no usable focus
  // is handled by the two lines below.
  const signup = useDemoSignupStore((store) => store.signup) ?? sampleSignup;
  const own = previewAttentionAxes(signup.focus);
  // Own topics win; the sample topics step in when there are none, and the note above the rows
  // then says so. The code below reads the first axis without a check, so the sample focus must
  // yield at least one. All axes get an equal, rounded share: four topics show 25 each, and three
  // show 33 each, which adds up to 99.
  const axes = own.length > 0 ? own : previewAttentionAxes(sampleSignup.focus);
  const [selectedId, select] = useState(axes[0]!.dimension_id);
  // The initial selection is taken only once, while the axes can change with the signup store. If
  // the selected axis is gone, the first one is shown instead.
  const selected = axes.find(({ dimension_id }) => dimension_id === selectedId) ?? axes[0]!;
  // The id is also the key of the bubble cloud, so selecting another topic mounts a new cloud
  // instead of updating the old one.
  const { dimension_id: id, name, terms } = selected;
  return (
    <AttentionCards
      icon={NotebookPenIcon}
      title="近期关注"
      chip="占比 · 趋势"
      cloudId={cloudId}
      cloudTitle={name}
      topics={
        <>
          {own.length === 0 && <p className="text-sm text-muted">还没选择关注 · 先看看示例</p>}
          <AttentionRows
            rows={axes.map((axis) => ({
              id: axis.dimension_id,
              name: axis.name,
              share: Math.round(100 / axes.length),
              bar: 1,
              trend: 'new',
            }))}
            selectedId={id}
            onSelect={select}
            cloudId={cloudId}
            hasTrends
          />
        </>
      }
    >
      <AttentionBubbleCloud key={id} axis={{ id, name, terms }} canvasHeight={300} />
      <p className="text-xs text-muted max-sm:hidden">
        <b className="font-medium">这些只是示例，还不是你的词</b>
        <br />
        记录得越多越准确，这里会换成你真正常说的词
      </p>
      <p className="text-xs text-muted sm:hidden">示例词，录音后会换成你的词</p>
    </AttentionCards>
  );
}

/**
 * What the sample user has: all data (`ready`), only the answers to the persona questions (`cold`), or no persona
 * (`skipped`).
 */
export type ProfileDemoMode = 'ready' | 'cold' | 'skipped';

interface DemoAttentionSectionProps {
  mode: ProfileDemoMode;
  /**
   * Needed for the modes ready and cold. If it is absent, the skipped preview is shown whatever
   * the mode says.
   */
  persona?: ColdStartPersona;
}

/** Shows the sample user's current interests. */
export function DemoAttentionSection({ mode, persona }: DemoAttentionSectionProps) {
  // Must stay above the early returns, because React needs the same hooks in the same order when
  // the mode changes.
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
