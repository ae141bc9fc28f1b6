import type {
  ProfileChatArtifact,
  ProfileChatToolCall,
  ProfileChatToolProposal,
} from './records.ts';

/** Returns the list, or undefined if it is empty. */
export const filled = <Item>(list: Item[]): Item[] | undefined =>
  list.length > 0 ? list : undefined;

/** Replaces the item with the same id, or appends the new item. */
function merge<Item>(list: Item[], item: Item, idOf: (each: Item) => string): Item[] {
  const index = list.findIndex((each) => idOf(each) === idOf(item));
  return index < 0 ? [...list, item] : list.with(index, item);
}

/** Adds a tool call to the list, or updates it. An update without paths keeps the earlier paths. */
export function mergeToolCall(
  list: ProfileChatToolCall[],
  call: ProfileChatToolCall,
): ProfileChatToolCall[] {
  const before = list.find(({ call_id }) => call_id === call.call_id);
  const paths = call.paths ?? before?.paths;
  return merge(list, { ...call, paths }, ({ call_id }) => call_id);
}

export const mergeProposal = (
  list: ProfileChatToolProposal[],
  proposal: ProfileChatToolProposal,
): ProfileChatToolProposal[] => merge(list, proposal, ({ proposal_id }) => proposal_id);

export const mergeArtifact = (
  list: ProfileChatArtifact[],
  artifact: ProfileChatArtifact,
): ProfileChatArtifact[] => merge(list, artifact, ({ artifact_id }) => artifact_id);
