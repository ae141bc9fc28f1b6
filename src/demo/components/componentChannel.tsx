import type { ReactNode } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { ComponentChannelProvider, type ComponentChannel } from '#ui/versions/componentChannel.ts';

/** Which version of the components the page shows. The address keeps it. */
export function useComponentChannel(): [ComponentChannel, (channel: ComponentChannel) => void] {
  const [parameters] = useSearchParams();
  const navigate = useNavigate();
  const channel = parameters.get('channel') === 'stable' ? 'stable' : 'preview';
  const setChannel = (next: ComponentChannel) => {
    // The router does not know the section that the reader has come to.
    const { search, hash } = window.location;
    const query = new URLSearchParams(search);
    if (next === 'stable') query.set('channel', next);
    else query.delete('channel');
    void navigate({ search: `${query}`, hash }, { replace: true, preventScrollReset: true });
  };
  return [channel, setChannel];
}

export function ComponentChannelScope({ children }: { children: ReactNode }) {
  const [channel] = useComponentChannel();
  return <ComponentChannelProvider value={channel}>{children}</ComponentChannelProvider>;
}
