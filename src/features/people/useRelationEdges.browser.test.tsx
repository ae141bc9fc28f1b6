/*
 * Checks that `useRelationEdges` applies a finished change to the edges of that moment, not to
 * those from when the request began. Both tests hold a request, let the edges change meanwhile,
 * then release it and look at what is rendered.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { peopleApi } from '#models/people/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useRelationEdges } from './useRelationEdges.ts';

test('keeps an edge that another device adds while this device deletes one', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  // Keeps the promise of the click handler, so that the test can wait for the deletion.
  let deleting: Promise<void> | undefined;
  function Edges() {
    const { edges, remove } = useRelationEdges('people');
    return (
      <>
        <button onClick={() => (deleting = remove(edges[0]!))}>Delete</button>
        <ul>
          {edges.map(({ edge_id }) => (
            <li key={edge_id}>{edge_id}</li>
          ))}
        </ul>
      </>
    );
  }
  const page = renderElement(<Edges />);
  const ids = () => [...page.querySelectorAll('li')].map((item) => item.textContent);
  await expect.poll(ids).not.toEqual([]);
  const before = ids();

  // Must come before the click, so that the deletion is still pending when the other edge is
  // added.
  await service.hold('DELETE /profile/relation-edges/*');
  page.querySelector('button')!.click();
  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  const to = { kind: 'person', person_name: 'Agnes' } as const;
  // Calls the API directly, as another device would, so the hook doesn't know about this edge yet.
  const added = await peopleApi.createProfileRelationEdge({ ...edge!, to });
  // Makes the hook load the edges again.
  window.dispatchEvent(new Event('online'));
  await expect.poll(ids).toContain(added.edge_id);
  await service.release();
  await deleting;
  // Only the first edge is gone. Filtering the list from the time of the click would have lost the
  // added one too.
  await expect.poll(ids).toEqual([...before.slice(1), added.edge_id]);
});

test('shows a new edge that is saved while the edges of other people are loaded', async () => {
  await service.reset();
  storeTokens(await service.signIn());
  const [edge] = (await peopleApi.listProfileRelationEdges()).items;
  const created = { ...edge!, to: { kind: 'person', person_name: 'Berta' } as const };
  let saving: Promise<void> | undefined;
  function Edges({ people }: { people: string }) {
    const { edges, loading, save } = useRelationEdges(people);
    const names = edges.map(({ to }) => (to.kind === 'person' ? to.person_name : ''));
    return (
      <button disabled={loading} onClick={() => (saving = save(created, 'form'))}>
        {names.join()}
      </button>
    );
  }
  const button = renderElement(<Edges people="few" />).querySelector('button')!;
  // A disabled button ignores clicks, so wait for the first edges.
  await expect.poll(() => button.disabled).toBe(false);
  await service.hold('POST /profile/relation-edges');
  button.click();
  // Another `people` key makes the hook load again while the edge is still being saved.
  renderElement(<Edges people="more" />);
  // Release the request only after this load, so that the new edge has to be added to the newer
  // list.
  await expect.poll(() => button.disabled).toBe(false);
  await service.release();
  await saving;
  await expect.poll(() => button.textContent).toContain('Berta');
});
