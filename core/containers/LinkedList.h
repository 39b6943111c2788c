#pragma once

#include <list>

namespace morvik {

// A list of nodes, for queues whose elements must stay where they are. Not synchronised.
template <class T>
using LinkedList = std::list<T>;

}
