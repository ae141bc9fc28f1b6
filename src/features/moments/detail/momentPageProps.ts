export interface MomentPageProps {
  momentId: number;
  /** Where the moment is shown: on a page of its own, or beside the timeline. */
  variant: 'page' | 'embedded';
  /** With "exclusive", the parent controls whether the table of contents is open. */
  tableOfContentsMode?: 'inline' | 'exclusive';
  tableOfContentsExpanded?: boolean;
  onTableOfContentsExpandedChange?: (expanded: boolean) => void;
}
