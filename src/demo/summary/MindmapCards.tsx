/*
 * Renders each mind map section with the section view that the final cards also use, but without a
 * handler for task changes, below a note on how nodes are formed.
 */
import { SummarySectionView } from '#features/summary/card/SummarySectionView.tsx';
import type { SummarySection } from '#models/summary/records.ts';

export const MindmapCards = ({ sections }: { sections: readonly SummarySection[] }) => (
  <>
    <p lang="zh-CN" className="text-xs text-muted">
      同型 ProtoJSON → 真实 mapper → 正式导图组件。title 是标题，content 是正文，children
      才是下一层；换行不会自动变成子节点。
    </p>
    {sections.map((section, index) => (
      <SummarySectionView key={section.id} section={section} index={index} />
    ))}
  </>
);
