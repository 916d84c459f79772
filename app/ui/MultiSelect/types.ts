/** One thing to choose. Its value is told apart by strict equality. */
export type Choice = { label: string; value: unknown; imageUrl?: string };
