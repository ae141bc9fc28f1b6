import { useEffect } from 'react';
import { backoffDelay } from '#base/backoffDelay.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { type AssistantCapabilities, useAssistantCapabilityStore } from './capabilityStore.ts';

/** Sections of the assistant's settings, in display order. */
export const assistantSettingsSections = ['routines', 'skills', 'memory', 'connectors'] as const;

export type AssistantSettingsSection = (typeof assistantSettingsSections)[number];

export const visibleSettingsSections = (capabilities: AssistantCapabilities) =>
  assistantSettingsSections.filter((section) =>
    section === 'connectors'
      ? capabilities.agent && capabilities.connectors.includes('feishu')
      : capabilities[section],
  );

export const hasAssistantSettings = (capabilities: AssistantCapabilities): boolean =>
  visibleSettingsSections(capabilities).length > 0;

/** Returns the features of the assistant that the user can use. Repeats a failed request until the service responds. */
export function useAssistantCapabilities(): AssistantCapabilities & { known: boolean } {
  const userId = useAuthStore(({ user }) => user?.id);
  const { load } = useAssistantCapabilityStore.getState();
  const capabilities = useAssistantCapabilityStore((store) => store.capabilities);
  const areKnown = useAssistantCapabilityStore((store) => store.known);
  /** Set to 0 while a request is running, so that the timer below waits for the result. */
  const failures = useAssistantCapabilityStore((store) =>
    store.status === 'failed' ? store.failures : 0,
  );
  useEffect(() => {
    if (userId !== undefined) void load();
  }, [userId, load]);
  useEffect(() => {
    if (userId === undefined || failures === 0) return undefined;
    const delay = backoffDelay(failures - 1, 15_000, 300_000);
    const timer = setTimeout(() => void load(), delay);
    return () => clearTimeout(timer);
  }, [userId, failures, load]);
  return { ...capabilities, known: areKnown };
}
