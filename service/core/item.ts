/** Something that the service keeps, as JSON. Without it, the item was deleted. */
export interface Item {
  kind: string;
  id: string;
  owner?: number;
  json?: string;
}
