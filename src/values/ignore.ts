/** For a failure that nobody has to hear of, or that has been told already: `save().catch(ignore)`. */
export const ignore = (): void => {};
