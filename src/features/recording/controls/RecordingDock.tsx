import '#base/unbuilt.ts';

export interface RecordingDockProps {
  liftedForTabs: boolean;
  liftedForComposer: boolean;
  onRecordPage: boolean;
  mobile: boolean;
  /** Opens the live view. */
  onOpen: () => void;
}

/** The controls of the running recording, floating over every page. */
export const RecordingDock = (_props: RecordingDockProps): null => null;
