import '#base/unbuilt.ts';

interface HomeChatPanelProps {
  /** In pixels. */
  homeWidth: number;
}

/** The assistant beside the recording home. */
export const HomeChatPanel = (_props: HomeChatPanelProps): null => null;
