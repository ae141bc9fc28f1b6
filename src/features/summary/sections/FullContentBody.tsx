/*
 * Chooses how the main text of a summary is drawn. Groups are cut into blocks, which a list shows
 * as fishbones or outlines, and a section without groups shows its plain content.
 */
import { useCallback, useMemo } from 'react';
import type { SummarySection } from '#models/summary/records.ts';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import { ClampedMarkdown } from '../text/ClampedMarkdown.tsx';
import { isFishboneGroup } from '../tree/fishbone.ts';
import { FishboneContentGroup } from '../tree/FishboneContentGroup.tsx';
import { isLongOutline, type OutlineBlock, outlineBlocks } from './outlineBlocks.ts';
import { OutlineGroup } from './OutlineGroup.tsx';
import type { RenderContentText } from './renderContentText.ts';

interface FullContentBodyProps {
  section: SummarySection<'full_content'>;
  renderText?: RenderContentText;
}

/** Shows the main text of a summary, either as groups of statements or as a single text. */
export function FullContentBody({ section, renderText }: FullContentBodyProps) {
  const { groups, content, speaker_text } = section;
  const blocks = useMemo(() => outlineBlocks(groups), [groups]);
  // Stays the same function until `renderText` changes, so a new render alone doesn't give the
  // list a new one.
  const renderBlock = useCallback(
    ({ group, groupIndex, offset, continued, continues }: OutlineBlock) => {
      // A fishbone needs its whole group. A block that is only part of a group is drawn as an
      // outline.
      if (!continued && !continues && isFishboneGroup(group))
        return (
          <FishboneContentGroup group={group} groupIndex={groupIndex} renderText={renderText} />
        );
      const groupProps = { index: groupIndex, offset, continued, continues };
      return <OutlineGroup {...groupProps} group={group} renderText={renderText} />;
    },
    [renderText],
  );
  // Must stay below the hooks, which React requires to run in the same order on every render.
  if (groups.length === 0)
    return <ClampedMarkdown text={content} annotation={speaker_text?.content} />;
  return (
    <AutoWindowedList
      enabled={isLongOutline(groups)}
      items={blocks}
      itemKey={({ key }) => key}
      renderItem={renderBlock}
    />
  );
}
