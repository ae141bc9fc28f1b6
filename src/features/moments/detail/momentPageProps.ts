/** Props with which a page or the timeline embeds a moment. */
export interface MomentPageProps {
  momentId: number;
  /** A page of its own, or beside the timeline. */
  variant: 'page' | 'embedded';
  /** "exclusive": the host owns whether the table of contents is unfolded. */
  tableOfContentsMode?: 'inline' | 'exclusive';
  tableOfContentsExpanded?: boolean;
  onTableOfContentsExpandedChange?: (expanded: boolean) => void;
}
