import '#base/unbuilt.ts';

/** What the assistant offers to the signed-in user. */
export interface AssistantCapabilities {
  agent: boolean;
  routines: boolean;
  skills: boolean;
  memory: boolean;
  projects: boolean;
  connectors: string[];
  /** The service has answered. */
  known: boolean;
}

const nothing: AssistantCapabilities = {
  agent: false,
  routines: false,
  skills: false,
  memory: false,
  projects: false,
  connectors: [],
  known: false,
};

export const useAssistantCapabilities = (): AssistantCapabilities => nothing;

/** Whether there is a section of the assistant's settings to show. */
export const hasAssistantSettings = (capabilities: AssistantCapabilities): boolean =>
  capabilities.known;
