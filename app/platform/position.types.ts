export type Coordinates = { longitude: number; latitude: number };

export type Position = {
  /** Where the device is, in degrees. Asks for permission first; rejects with a `Failure` that says what stands in the way. */
  get(): Promise<Coordinates>;
};
