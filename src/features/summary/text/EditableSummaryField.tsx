import { type ReactNode, useContext } from 'react';
import { type EditDescriptor, SummaryFieldEditContext } from '../card/contexts.ts';

/** Marks a text of a summary that can be edited in place. `SummaryFieldEditContext` decides what is shown for it. */
export function EditableSummaryField({
  children,
  ...descriptor
}: EditDescriptor & { children: ReactNode }) {
  const renderEditable = useContext(SummaryFieldEditContext);
  return renderEditable ? renderEditable(descriptor, children) : children;
}
