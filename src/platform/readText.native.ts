/**
 * Reads a reply's body as text with the platform's own decoding.
 */
export const readText = (reply: Response): Promise<string> => reply.text();
