import '#base/unbuilt.ts';
import type { FunctionComponent, ReactNode } from 'react';

interface SelectionSharePopupProps {
  onShare: (text: string) => void;
  children: ReactNode;
}

/** Offers to make a poster of the sentence that the user selects. */
export const SelectionSharePopup: FunctionComponent<SelectionSharePopupProps> = ({ children }) =>
  children;
