/*
 * Shows a sample keyword view built from the topics in the visitor's signup answers. The focus
 * list in the signup store becomes a list of sample axes, the rows offer those axes, and the
 * selected row decides which axis the bubble cloud draws. The selection is local state, so it
 * starts again at the first topic after a remount.
 */
import { useId, useState } from 'react';
import { AttentionBubbleCloud } from '#features/profilePage/attention/AttentionBubbleCloud.tsx';
import { AttentionRows } from '#features/profilePage/attention/AttentionRows.tsx';
import { NotebookPenIcon } from '#ui/icons/icons.ts';
import { sampleSignup, useDemoSignupStore } from '../../onboarding/signupStore.ts';
import { AttentionCards } from './AttentionCards.tsx';
import { previewAttentionAxes } from './attentionPreview.ts';

/** The topics that the visitor has chosen, with the words that may come to stand there. */
export function SkippedAttentionPreview() {
  // The rows and the cards receive the same id, and useId keeps it unique if the preview appears
  // twice on a page.
  const cloudId = useId();
  const signup = useDemoSignupStore((store) => store.signup) ?? sampleSignup;
  const own = previewAttentionAxes(signup.focus);
  // Without a usable topic the sample focus fills the view and the hint above the rows appears.
  // The sample must contain at least one topic that isn't blank, because the code below reads
  // axes[0] unchecked.
  const axes = own.length > 0 ? own : previewAttentionAxes(sampleSignup.focus);
  const [selectedId, select] = useState(axes[0]!.dimension_id);
  // The selected topic can vanish when the signup in the store changes, and then the first axis
  // takes its place.
  const selected = axes.find(({ dimension_id }) => dimension_id === selectedId) ?? axes[0]!;
  const { dimension_id: id, name, terms } = selected;
  // Each topic gets an equal, rounded share, so three topics show 33 each. The key on the cloud
  // mounts a new one for each selected topic.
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
