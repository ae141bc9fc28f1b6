import type { ReactNode } from 'react';
import { useSearchParams } from 'react-router';
import { ComponentChannelProvider, type ComponentChannel } from '#ui/versions/componentChannel.ts';

/** Which version of the components the page shows. The address keeps it. */
export function useComponentChannel(): [ComponentChannel, (channel: ComponentChannel) => void] {
  const [parameters, setParameters] = useSearchParams();
  const channel = parameters.get('channel') === 'stable' ? 'stable' : 'preview';
  const setChannel = (next: ComponentChannel) =>
    setParameters(
      (current) => {
        if (next === 'stable') current.set('channel', next);
        else current.delete('channel');
        return current;
      },
      { replace: true, preventScrollReset: true },
    );
  return [channel, setChannel];
}

export function ComponentChannelScope({ children }: { children: ReactNode }) {
  const [channel] = useComponentChannel();
  return <ComponentChannelProvider value={channel}>{children}</ComponentChannelProvider>;
}
