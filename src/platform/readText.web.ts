/** In one piece: decoded as it comes in, a list of some megabytes keeps a browser a fifth longer. */
export const readText = async (reply: Response): Promise<string> => new TextDecoder().decode(await reply.arrayBuffer());
