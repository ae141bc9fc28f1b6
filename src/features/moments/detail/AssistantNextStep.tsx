import '#base/unbuilt.ts';
import type { FunctionComponent } from 'react';

/** What the assistant can do next with a moment. */
export const AssistantNextStep: FunctionComponent<{ moment: { id: number; title: string } }> = () =>
  null;
