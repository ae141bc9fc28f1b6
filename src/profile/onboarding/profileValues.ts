import { getUserDisplayName } from '#transport/session/displayName.ts';
import { type DeclaredProfile, emptyProfile, type User } from '#transport/session/user.ts';

const listOr = <Item>(known: Item[], entered: Item[]): Item[] =>
  known.length > 0 ? known : entered;

/** What the service knows of the user. What it has not been told yet stays as it was entered. */
export function profileValues(user: User, entered = emptyProfile()): DeclaredProfile {
  const known = user.declared_profile ?? emptyProfile();
  return {
    display_name: getUserDisplayName(user) || entered.display_name,
    occupation: known.occupation || entered.occupation,
    industry: known.industry || entered.industry,
    interests: listOr(known.interests, entered.interests),
    interest_topics: listOr(known.interest_topics, entered.interest_topics),
    personal_context: known.personal_context || entered.personal_context,
  };
}
