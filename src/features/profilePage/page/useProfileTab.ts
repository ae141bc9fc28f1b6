import { useSearchParams } from 'react-router';

export const profileTabs = ['activity', 'actions', 'people', 'facts'] as const;

export type ProfileTab = (typeof profileTabs)[number];

/**
 * Returns the tab that is named in the URL. Changing the tab adds no history entry, so the back button leaves the page.
 */
export function useProfileTab(): [tab: ProfileTab, select: (tab: ProfileTab) => void] {
  const [query, setQuery] = useSearchParams();
  const tab = profileTabs.find((each) => each === query.get('tab')) ?? 'activity';
  const select = (chosen: ProfileTab) =>
    setQuery(
      (before) => {
        if (chosen === 'activity') before.delete('tab');
        else before.set('tab', chosen);
        return before;
      },
      { replace: true },
    );
  return [tab, select];
}
