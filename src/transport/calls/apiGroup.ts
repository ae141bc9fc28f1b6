export interface ApiGroup<Api extends object = object> {
  load(): Promise<Api>;
  methods: readonly string[];
}

type Complete<Api, Listed> = [Exclude<keyof Api, Listed>] extends [never]
  ? unknown
  : { missing: Exclude<keyof Api, Listed> };

/** One line of the table of groups: where the group is, and its methods. A missing or misspelt one does not compile. */
export const group = <Api extends object, const Listed extends keyof Api & string>(
  load: () => Promise<Api>,
  methods: readonly Listed[] & Complete<Api, Listed>,
): ApiGroup<Api> => ({ load, methods });
